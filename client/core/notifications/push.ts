import { isNative } from '../platform/platform.ts';
import { registerDevicePush } from '../session/auth.ts';
import { parseStored } from '../storage/storage.ts';
import { openPushData, PUSH_NAV } from './pushTarget.ts';
import { canUseWebPush, registerServiceWorker, resumeWebPush, stopWebPush } from './webPush.ts';

/**
 * Opens the target of a web notification that the user has clicked. An open page receives the target from the service
 * worker. A new page reads it from its own URL.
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

/** Prepares this device for pushes before the first screen appears. Pushes then start and stop with the session. */
export function startPush(): void {
  registerServiceWorker();
  initPushNavigation();
  // Imported only on phones, where it comes with the app and doesn't have to be downloaded.
  const android = () => import('./androidPush.ts');
  registerDevicePush({
    start: isNative ? async () => (await android()).registerAndroidPush() : resumeWebPush,
    end: isNative ? async () => (await android()).stopAndroidPush() : stopWebPush,
  });
}
