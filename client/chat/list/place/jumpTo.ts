import { nextFrame } from '#core/async.ts';
import type { ScrollKeeper } from '../scroll/keepScroll.ts';

const FLASH_MS = 1_600;

/**
 * Scrolls to a message and lights it up, unless the user scrolls meanwhile. `fetch` brings it into the list. Gives what to tell the user when the message
 * cannot be shown.
 */
export async function jumpTo(
  messageId: number,
  { find, hold, goTo, isAtEnd, follow }: ScrollKeeper,
  fetch: (messageId: number, isWanted: () => boolean) => Promise<void>,
): Promise<string | null> {
  const stay = (problem: string) => {
    if (isAtEnd()) follow();
    return problem;
  };
  const isWanted = hold();
  try {
    await fetch(messageId, isWanted);
  } catch {
    return isWanted() ? stay('Could not load older messages. Please try again.') : null;
  }
  // Messages that have just been loaded get their rows with the next frame.
  if (!find(messageId)) await nextFrame();
  if (!isWanted()) return null;
  const row = find(messageId);
  if (!row) return stay('Couldn’t find the original message — it may be too old.');
  goTo(row);
  row.animate({ backgroundColor: ['var(--accent-wash)', 'transparent'] }, FLASH_MS);
  return null;
}
