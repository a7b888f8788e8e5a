import { isNative } from '../platform/platform.ts';
import { registerDevicePush } from '../session/auth.ts';
import { parseStored } from '../storage.ts';
import { endAndroidPush, registerAndroidPush } from './androidPush.ts';
import { followPushData, PUSH_NAV } from './pushTarget.ts';
import { canUseWebPush, endWebPush, registerServiceWorker, resumeWebPush } from './webPush.ts';

/**
 * Leads from a tapped web notification into the app. The service worker tells an open page where to go; a page that it
 * had to open reads that from its address.
 */
export function initPushNavigation(): void {
  if (!canUseWebPush()) return;
  navigator.serviceWorker.addEventListener('message', ({ data }) => {
    if (data?.type === PUSH_NAV) followPushData(data.data);
  });
  const push = new URLSearchParams(location.search).get('push');
  if (push === null) return;
  history.replaceState(null, '', location.pathname);
  followPushData(parseStored(push));
}

/** Before the first picture: prepares this device for pushes, which then follow the session. */
export function startPush(): void {
  registerServiceWorker();
  initPushNavigation();
  registerDevicePush({
    begin: isNative ? registerAndroidPush : resumeWebPush,
    end: isNative ? endAndroidPush : endWebPush,
  });
}
