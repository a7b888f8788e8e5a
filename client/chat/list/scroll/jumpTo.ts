import { nextFrame } from '#core/async.ts';
import { ROW } from '../walkMessages.ts';
import type { ScrollKeeper } from './keepScroll.ts';

const FLASH_MS = 1_600;

/**
 * True if the user goes from one control to the next by keyboard. Always false in text fields, because `:focus-visible`
 * also matches those after a click.
 */
export const isMovingByKeyboard = (): boolean =>
  document.activeElement?.matches(':focus-visible:not(input, textarea)') === true;

/**
 * Scrolls to a message and highlights it, unless another jump has started in the meantime. Keyboard users continue from
 * there. `fetch` loads the message into the list. Returns an error message if it can't be shown.
 */
export async function jumpTo(
  messageId: number,
  { find, goTo, startJump }: ScrollKeeper,
  fetch: (messageId: number, isWanted: () => boolean) => Promise<void>,
): Promise<string | null> {
  const isWanted = startJump();
  try {
    await fetch(messageId, isWanted);
  } catch {
    return isWanted() ? 'Could not load older messages. Please try again.' : null;
  }
  // Newly loaded messages get their rows in the next frame.
  if (!find(messageId)) await nextFrame();
  if (!isWanted()) return null;
  const row = find(messageId);
  if (!row) return 'Couldn’t find the original message — it may be too old.';
  goTo(row);
  // If the NEW line is above the message, `row` is an element around both.
  const message = row.matches(ROW) ? row : row.querySelector(ROW);
  if (isMovingByKeyboard() && message instanceof HTMLElement) message.focus({ preventScroll: true });
  row.animate({ backgroundColor: ['var(--accent-wash)', 'transparent'] }, FLASH_MS);
  return null;
}
