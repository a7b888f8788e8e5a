import { getItemForKey } from '../../layers/focus/menuKeys.ts';

/** Maximum time between two letters of the same word. */
const PAUSE_MS = 700;

/**
 * Returns the index of the item that starts with the typed text. Typing one letter repeatedly moves through all matches.
 * With a longer text, the current item stays selected while it still matches.
 */
export function findItemForText(
  typed: string,
  names: readonly string[],
  current: number,
): number | undefined {
  const [letter = ''] = typed;
  if (typed === letter.repeat(typed.length)) return getItemForKey(letter, names, current);
  const from = Math.max(current, 0);
  const order = names.map((_, step) => (from + step) % names.length);
  return order.find(index => names[index]?.trim().toLowerCase().startsWith(typed));
}

/** Collects typed letters into words. A space on its own isn't collected, because it presses the focused item. */
export function createTypeAhead(): (event: KeyboardEvent) => string | undefined {
  let typed = '';
  let last = 0;
  return ({ key, timeStamp, ctrlKey, metaKey, altKey }) => {
    if (timeStamp - last > PAUSE_MS) typed = '';
    if (key.length !== 1 || ctrlKey || metaKey || altKey || (key === ' ' && !typed)) return undefined;
    last = timeStamp;
    typed += key.toLowerCase();
    return typed;
  };
}
