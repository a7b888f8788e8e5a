import { ignoreFailure } from '../async.ts';
import { isIosDevice } from '../platform/platform.ts';
import { api } from '../requests/api.ts';
import { isRefused } from '../requests/failure.ts';
import { canUseWebPush, getPushSubscription, savePushChoice, stopWebPush, subscribe } from './webPush.ts';

/** What the settings offer of pushes to this browser. */

export type WebPushStatus = 'unsupported' | 'needs-install' | 'denied' | 'unavailable' | 'on' | 'off';

/** An iPhone's own mark of a page that runs as an installed app. */
type IosNavigator = { readonly standalone?: boolean };

const isInstalled = () =>
  matchMedia('(display-mode: standalone)').matches || (navigator as IosNavigator).standalone === true;

/** Whether pushes reach this device, or what stands in the way. */
export async function webPushStatus(): Promise<WebPushStatus> {
  if (!canUseWebPush()) return 'unsupported';
  if (!('PushManager' in window && 'Notification' in window)) {
    return isIosDevice && !isInstalled() ? 'needs-install' : 'unsupported';
  }
  if (Notification.permission === 'denied') return 'denied';
  const isOffered = await api.webPushKey().then(
    () => true,
    failure => {
      if (isRefused(failure)) return false;
      throw failure;
    },
  );
  if (!isOffered) return 'unavailable';
  const isOn = (await getPushSubscription()) !== null && Notification.permission === 'granted';
  return isOn ? 'on' : 'off';
}

/** Asks the user, and has the server push to this device. What fails after a yes reaches the caller. */
export async function enableWebPush(): Promise<'on' | 'off' | 'denied'> {
  const permission = await Notification.requestPermission();
  if (permission !== 'granted') return permission === 'denied' ? 'denied' : 'off';
  await subscribe();
  return 'on';
}

export async function disableWebPush(): Promise<void> {
  savePushChoice('off');
  const token = await stopWebPush();
  if (token) await ignoreFailure(api.removePushToken(token), 'it leads nowhere any more');
}
