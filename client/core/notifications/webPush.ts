import { ignoreFailure } from '../async.ts';
import { isNative } from '../platform/platform.ts';
import { decodeBase64 } from '../records/base64.ts';
import { api } from '../requests/api.ts';
import { getPersonalKey } from '../storage/personalKey.ts';
import { readStored, writeStored } from '../storage/storage.ts';

/** Pushes to browsers and installed web apps while the app is closed. */

/** False in the desktop program, which loads its page from files. It keeps running, so it needs no pushes. */
export const canUseWebPush = (): boolean =>
  !isNative && location.protocol === 'https:' && 'serviceWorker' in navigator;

const register = () => navigator.serviceWorker.register('sw.js');

export function registerServiceWorker(): void {
  if (canUseWebPush()) void ignoreFailure(register(), 'switching pushes on tries again');
}

/** The user's choice for pushes in this browser. The subscription ends with the session, but the choice stays. */
const getPushChoice = () => readStored(getPersonalKey('quorvel:webPush'));
export const savePushChoice = (wanted: 'on' | 'off') =>
  writeStored(getPersonalKey('quorvel:webPush'), wanted);

/** Returns null without a subscription. Doesn't use `serviceWorker.ready`, which never resolves without a registration. */
export async function getPushSubscription(): Promise<PushSubscription | null> {
  const registration = await navigator.serviceWorker.getRegistration();
  return (await registration?.pushManager?.getSubscription()) ?? null;
}

/** Subscribes this browser to pushes. Rejects on failure. */
export async function subscribeToPush(): Promise<void> {
  const { publicKey } = await api.webPushKey();
  // Tries again, because registering may have failed when the page loaded.
  await register();
  const { pushManager } = await navigator.serviceWorker.ready;
  const existing = await pushManager.getSubscription();
  const subscription =
    existing ??
    (await pushManager.subscribe({
      userVisibleOnly: true,
      applicationServerKey: base64UrlToBytes(publicKey),
    }));
  try {
    await api.registerPushToken(pushSubscriptionToken(subscription), 'web');
  } catch (failure) {
    // Unsubscribes again, or pushes would appear to be on although the server doesn't know the subscription.
    if (!existing) await ignoreFailure(subscription.unsubscribe(), 'the first failure is reported');
    throw failure;
  }
  savePushChoice('on');
}

/** Called for each new session. Switches pushes on again if they were on when the user's last session ended. */
export async function resumeWebPush(): Promise<void> {
  if (!canUseWebPush() || !('Notification' in window) || Notification.permission !== 'granted') return;
  // Earlier versions didn't save a choice. For them, an existing subscription means "on".
  if (getPushChoice() === 'on' || (getPushChoice() === null && (await getPushSubscription())))
    await subscribeToPush();
}

/**
 * Stops pushes to this browser and removes its notifications, even while offline. Returns the subscription's
 * push token, if there was one.
 */
export async function stopWebPush(): Promise<string | null> {
  if (!canUseWebPush()) return null;
  const registration = await navigator.serviceWorker.getRegistration();
  if (navigator.clearAppBadge)
    await ignoreFailure(navigator.clearAppBadge(), 'the platform may refuse badges');
  for (const notification of (await registration?.getNotifications?.()) ?? []) notification.close();
  const subscription = await registration?.pushManager?.getSubscription();
  if (!subscription) return null;
  await ignoreFailure(subscription.unsubscribe(), 'the server is notified, too');
  return pushSubscriptionToken(subscription);
}

/** Returns the push token of a subscription: its URL and its two keys. */
function pushSubscriptionToken(subscription: PushSubscription): string {
  const { endpoint, keys } = subscription.toJSON();
  return JSON.stringify({ e: endpoint, p: keys?.p256dh, a: keys?.auth });
}

function base64UrlToBytes(text: string): Uint8Array<ArrayBuffer> {
  const base64 = text.replaceAll('-', '+').replaceAll('_', '/');
  const padded = base64.padEnd(Math.ceil(base64.length / 4) * 4, '=');
  return decodeBase64(padded);
}
