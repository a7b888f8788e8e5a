import type { PlaceKeeper } from './keepPlace.ts';

const PAGES_SEARCHED = 20;
const FLASH_MS = 1_600;

const nextFrame = () => new Promise(resolve => requestAnimationFrame(resolve));

/** Scrolls to a message and lights it up, loading older pages until it is there. Gives what to say when it is not found. */
export async function jumpTo(
  messageId: number,
  { find, hold, goTo }: PlaceKeeper,
  loadOlder: () => Promise<number>,
): Promise<string | null> {
  let row = find(messageId);
  for (let page = 0; !row && page < PAGES_SEARCHED; page += 1) {
    hold();
    try {
      if ((await loadOlder()) === 0) break;
    } catch {
      return 'Could not load older messages. Please try again.';
    }
    await nextFrame();
    row = find(messageId);
  }
  if (!row) return 'Couldn’t find the original message — it may be too old.';
  goTo(row);
  row.animate({ backgroundColor: ['var(--accent-wash)', 'transparent'] }, FLASH_MS);
  return null;
}
