import { itemForKey } from '../../layers/focus/menuKeys.ts';

/** Letters that follow each other faster than this belong to one word. */
const PAUSE_MS = 700;

/**
 * The item whose name begins with what was typed. One letter again and again goes through all that begin with it,
 * a longer text stays where it is while that still fits.
 */
export function itemForText(typed: string, names: readonly string[], current: number): number | undefined {
  const [letter = ''] = typed;
  if (typed === letter.repeat(typed.length)) return itemForKey(letter, names, current);
  const from = Math.max(current, 0);
  const order = names.map((_, step) => (from + step) % names.length);
  return order.find(index => names[index]?.trim().toLowerCase().startsWith(typed));
}

/** Gathers letters into words. A space counts only inside a word, otherwise it presses what has the focus. */
export function typeAhead(): (event: KeyboardEvent) => string | undefined {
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
