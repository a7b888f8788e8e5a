import { ignoreFailure } from '../async.ts';
import { bytesFromBase64 } from '../base64.ts';
import { isIosDevice, isNative } from '../platform/platform.ts';
import { api } from '../requests/api.ts';

/** Pushes to browsers and installed web apps, for as long as the client is closed. */

export type WebPushStatus = 'unsupported' | 'needs-install' | 'denied' | 'unavailable' | 'on' | 'off';

/** The desktop application loads its page from files and needs no pushes: it keeps running. */
export const canUseWebPush = (): boolean =>
  !isNative && location.protocol === 'https:' && 'serviceWorker' in navigator;

const register = () => navigator.serviceWorker.register('sw.js');

export function registerServiceWorker(): void {
  if (canUseWebPush()) void ignoreFailure(register(), 'switching pushes on tries again');
}

/** Null without one. Asks for the registration, since `serviceWorker.ready` waits for ever when there is none. */
async function currentSubscription(): Promise<PushSubscription | null> {
  const registration = await navigator.serviceWorker.getRegistration();
  return (await registration?.pushManager?.getSubscription()) ?? null;
}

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
    () => false,
  );
  if (!isOffered) return 'unavailable';
  const isOn = (await currentSubscription()) !== null && Notification.permission === 'granted';
  return isOn ? 'on' : 'off';
}

/** Asks the user, and has the server push to this device. What fails after a yes reaches the caller. */
export async function enableWebPush(): Promise<'on' | 'off' | 'denied'> {
  const permission = await Notification.requestPermission();
  if (permission !== 'granted') return permission === 'denied' ? 'denied' : 'off';
  const { publicKey } = await api.webPushKey();
  // The registration at the page's start may have failed.
  await register();
  const { pushManager } = await navigator.serviceWorker.ready;
  const subscription =
    (await pushManager.getSubscription()) ??
    (await pushManager.subscribe({
      userVisibleOnly: true,
      applicationServerKey: base64UrlToBytes(publicKey),
    }));
  await api.registerPushToken(pushSubscriptionToken(subscription), 'web');
  return 'on';
}

export async function disableWebPush(): Promise<void> {
  const subscription = canUseWebPush() ? await currentSubscription() : null;
  if (!subscription) return;
  const token = pushSubscriptionToken(subscription);
  await ignoreFailure(api.removePushToken(token), 'the subscription itself ends next');
  await ignoreFailure(subscription.unsubscribe(), 'the server no longer uses it');
}

/** The text by which the server knows a subscription: its address and its two keys. */
function pushSubscriptionToken(subscription: PushSubscription): string {
  const { endpoint, keys } = subscription.toJSON();
  return JSON.stringify({ e: endpoint, p: keys?.p256dh, a: keys?.auth });
}

function base64UrlToBytes(text: string): Uint8Array<ArrayBuffer> {
  const base64 = text.replaceAll('-', '+').replaceAll('_', '/');
  const padded = base64.padEnd(Math.ceil(base64.length / 4) * 4, '=');
  return bytesFromBase64(padded);
}
