import { nextFrame } from '#core/async.ts';
import type { ScrollKeeper } from './keepScroll.ts';

const FLASH_MS = 1_600;

/**
 * Scrolls to a message and highlights it, unless the user scrolls in the meantime. `fetch` loads it into the list. Returns
 * an error message if the message can't be shown.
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
  // Newly loaded messages get their rows in the next frame.
  if (!find(messageId)) await nextFrame();
  if (!isWanted()) return null;
  const row = find(messageId);
  if (!row) return stay('Couldn’t find the original message — it may be too old.');
  goTo(row);
  row.animate({ backgroundColor: ['var(--accent-wash)', 'transparent'] }, FLASH_MS);
  return null;
}
