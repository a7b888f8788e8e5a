import { isNative } from '../platform/platform.ts';
import { registerDevicePush } from '../session/auth.ts';
import { parseStored } from '../storage/storage.ts';
import { openPushData, PUSH_NAV } from './pushTarget.ts';
import { canUseWebPush, registerServiceWorker, resumeWebPush, stopWebPush } from './webPush.ts';

/**
 * Leads from a tapped web notification into the app. The service worker tells an open page where to go; a page that it
 * had to open reads that from its address.
 */
export function initPushNavigation(): void {
  if (!canUseWebPush()) return;
  navigator.serviceWorker.addEventListener('message', ({ data }) => {
    if (data?.type === PUSH_NAV) openPushData(data.data);
  });
  const push = new URLSearchParams(location.search).get('push');
  if (push === null) return;
  history.replaceState(null, '', location.pathname);
  openPushData(parseStored(push));
}

/** Before the first picture: prepares this device for pushes, which then follow the session. */
export function startPush(): void {
  registerServiceWorker();
  initPushNavigation();
  // Only phones need its code, where it lies on the device.
  const android = () => import('./androidPush.ts');
  registerDevicePush({
    begin: isNative ? async () => (await android()).registerAndroidPush() : resumeWebPush,
    end: isNative ? async () => (await android()).stopAndroidPush() : stopWebPush,
  });
}
