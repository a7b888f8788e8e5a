import { getMsSince } from './getMsSince.ts';

/** The `Date` header contains only whole seconds, and busy servers repeat an old value for a moment longer. */
const BEHIND_MS = 2_000;

/** How far the server's clock is ahead of this device's, in ms. */
let ahead = 0;

/**
 * Returns the time by the server's clock, because this device's clock may be wrong. Use it for all times that come from the
 * server or are sent to it. Until a response contains the time, this is the device's own clock. For short waits within a
 * page, use `performance.now()`. For waits that continue during sleep, use `getMsSince`.
 */
export const getServerTime = (): number => Date.now() + ahead;

/**
 * Updates the server's time from a response. `sentAt` is when its request was sent, by this device's clock. Each response
 * only shows a range in which the difference between the clocks lies. If the known difference is in that range, it stays.
 * So the difference gets more exact, and never jumps back and forth.
 */
export function updateServerTime({ status, headers }: Response, sentAt: number): void {
  // A captive portal or proxy answers with its own page and its own clock.
  const isOtherClock = status !== 204 && !headers.get('Content-Type')?.includes('json');
  const time = Date.parse(headers.get('Date') ?? '');
  if (isOtherClock || Number.isNaN(time)) return;
  const least = time - Date.now();
  const most = least + BEHIND_MS + getMsSince(sentAt);
  ahead = Math.min(Math.max(ahead, least), most);
}
