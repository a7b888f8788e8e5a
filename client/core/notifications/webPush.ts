import { createLatestCheck, ignoreFailure } from '../async.ts';
import { isNative } from '../platform/platform.ts';
import { decodeBase64 } from '../records/base64.ts';
import { api } from '../requests/api.ts';
import { getPersonalKey } from '../storage/personalKey.ts';
import { readStored, writeStored } from '../storage/storage.ts';

/** Pushes to browsers and installed web apps, for as long as the client is closed. */

/** The desktop application loads its page from files and needs no pushes: it keeps running. */
export const canUseWebPush = (): boolean =>
  !isNative && location.protocol === 'https:' && 'serviceWorker' in navigator;

const register = () => navigator.serviceWorker.register('sw.js');

export function registerServiceWorker(): void {
  if (canUseWebPush()) void ignoreFailure(register(), 'switching pushes on tries again');
}

/** Whether the user wants pushes in this browser. Their subscription ends with the session, this does not. */
const wish = () => readStored(getPersonalKey('quorvel:webPush'));
export const savePushChoice = (wanted: 'on' | 'off') =>
  writeStored(getPersonalKey('quorvel:webPush'), wanted);

/** Null without one. Asks for the registration, since `serviceWorker.ready` waits for ever when there is none. */
export async function getPushSubscription(): Promise<PushSubscription | null> {
  const registration = await navigator.serviceWorker.getRegistration();
  return (await registration?.pushManager?.getSubscription()) ?? null;
}

const beginSubscribing = createLatestCheck();

/** Has the server push to this browser, unless the session ends meanwhile. What fails reaches the caller. */
export async function subscribe(): Promise<void> {
  const isWanted = beginSubscribing();
  const { publicKey } = await api.webPushKey();
  // The registration at the page's start may have failed.
  await register();
  const { pushManager } = await navigator.serviceWorker.ready;
  if (!isWanted()) return;
  const known = await pushManager.getSubscription();
  const subscription =
    known ??
    (await pushManager.subscribe({
      userVisibleOnly: true,
      applicationServerKey: base64UrlToBytes(publicKey),
    }));
  try {
    if (isWanted()) await api.registerPushToken(pushSubscriptionToken(subscription), 'web');
    else await subscription.unsubscribe();
  } catch (failure) {
    // Otherwise it would show as on, while the server does not know the new subscription.
    if (!known) await ignoreFailure(subscription.unsubscribe(), 'what failed before is told');
    throw failure;
  }
  if (isWanted()) savePushChoice('on');
}

/** For each session: pushes that were on when the user's last one ended are on again. */
export async function resumeWebPush(): Promise<void> {
  if (!canUseWebPush() || !('Notification' in window) || Notification.permission !== 'granted') return;
  // Earlier versions stored no choice: there, an existing subscription counts as one.
  if (wish() === 'on' || (wish() === null && (await getPushSubscription()))) await subscribe();
}

/**
 * Nothing more reaches this browser, and what it shows of the user's messages goes. Needs no server. Gives the text by
 * which the server knows the subscription, if there was one.
 */
export async function stopWebPush(): Promise<string | null> {
  beginSubscribing();
  if (!canUseWebPush()) return null;
  const registration = await navigator.serviceWorker.getRegistration();
  if (navigator.clearAppBadge)
    await ignoreFailure(navigator.clearAppBadge(), 'the platform may refuse badges');
  for (const notification of (await registration?.getNotifications?.()) ?? []) notification.close();
  const subscription = await registration?.pushManager?.getSubscription();
  if (!subscription) return null;
  await ignoreFailure(subscription.unsubscribe(), 'the server is told as well');
  return pushSubscriptionToken(subscription);
}

/** The text by which the server knows a subscription: its address and its two keys. */
function pushSubscriptionToken(subscription: PushSubscription): string {
  const { endpoint, keys } = subscription.toJSON();
  return JSON.stringify({ e: endpoint, p: keys?.p256dh, a: keys?.auth });
}

function base64UrlToBytes(text: string): Uint8Array<ArrayBuffer> {
  const base64 = text.replaceAll('-', '+').replaceAll('_', '/');
  const padded = base64.padEnd(Math.ceil(base64.length / 4) * 4, '=');
  return decodeBase64(padded);
}
