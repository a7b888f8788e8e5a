import { ignoreFailure } from '../async.ts';
import { isIosDevice } from '../platform/platform.ts';
import { api } from '../requests/api.ts';
import { isRefused } from '../requests/failure.ts';
import {
  canUseWebPush,
  getPushSubscription,
  savePushChoice,
  stopWebPush,
  subscribeToPush,
} from './webPush.ts';

/** Turns pushes to this browser on and off, for the settings. */

type WebPushStatus = 'unsupported' | 'needs-install' | 'denied' | 'unavailable' | 'on' | 'off';

/** On iPhones, this marks a page that runs as an installed app. */
type IosNavigator = { readonly standalone?: boolean };

const isInstalled = () =>
  matchMedia('(display-mode: standalone)').matches || (navigator as IosNavigator).standalone === true;

/** Returns whether this device gets pushes, or why it can't. */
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

/** Asks for permission and subscribes to pushes. Rejects if something fails after the user has agreed. */
export async function enableWebPush(): Promise<'on' | 'off' | 'denied'> {
  const permission = await Notification.requestPermission();
  if (permission !== 'granted') return permission === 'denied' ? 'denied' : 'off';
  await subscribeToPush();
  return 'on';
}

export async function disableWebPush(): Promise<void> {
  savePushChoice('off');
  const token = await stopWebPush();
  if (token) await ignoreFailure(api.removePushToken(token), 'the subscription no longer works');
}
