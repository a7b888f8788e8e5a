import { isFromServer } from '../requests/restAnswer.ts';
import { getMsSince } from './getMsSince.ts';

/** The header has whole seconds, and busy servers write an old one for a moment longer. */
const BEHIND_MS = 2_000;

/** What the server's clock shows more than this device's. */
let ahead = 0;

/**
 * The time by the server's clock, since this device's may be wrong: for every moment that comes from the server or is made
 * for it. Until the first answer, and where no answer tells the time, the device's clock stands. Short waits within a page
 * are counted by `performance.now()`, and those that go on while the device sleeps by `getMsSince`.
 */
export const getServerTime = (): number => Date.now() + ahead;

/**
 * Learns the time from an answer to what was sent at that moment by this device's clock. Each answer, however slow, only
 * tells between which two the difference lies. One that is possible stays: so it comes closer, and never jumps to and fro.
 */
export function updateServerTime(answer: Response, sentAt: number): void {
  const time = Date.parse(answer.headers.get('Date') ?? '');
  if (!isFromServer(answer) || Number.isNaN(time)) return;
  const least = time - Date.now();
  const most = least + BEHIND_MS + getMsSince(sentAt);
  ahead = Math.min(Math.max(ahead, least), most);
}
