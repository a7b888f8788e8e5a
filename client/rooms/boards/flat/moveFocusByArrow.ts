import type { KeyboardEvent } from 'react';

type Middle = { readonly x: number; readonly y: number };

const DIRECTIONS: Readonly<Record<string, Middle>> = {
  ArrowLeft: { x: -1, y: 0 },
  ArrowRight: { x: 1, y: 0 },
  ArrowUp: { x: 0, y: -1 },
  ArrowDown: { x: 0, y: 1 },
};

/**
 * Returns the index of the nearest position in the direction of an arrow key. Prefers positions straight
 * ahead. −1 if there is none.
 */
function findNextByArrow(places: readonly Middle[], from: number, key: string): number {
  const direction = DIRECTIONS[key];
  const start = places[from];
  if (!direction || !start) return -1;
  let best = -1;
  let least = Number.POSITIVE_INFINITY;
  for (const [at, { x, y }] of places.entries()) {
    const ahead = (x - start.x) * direction.x + (y - start.y) * direction.y;
    const aside = Math.abs((x - start.x) * direction.y) + Math.abs((y - start.y) * direction.x);
    const distance = ahead + 3 * aside;
    if (ahead <= 1 || distance >= least) continue;
    best = at;
    least = distance;
  }
  return best;
}

/**
 * Lets the arrow keys move the focus between buttons, by their position on the screen. For groups with a roving `tabindex`.
 */
export function moveFocusByArrow(event: KeyboardEvent<Element>): void {
  if (event.ctrlKey || event.metaKey || event.altKey || !DIRECTIONS[event.key]) return;
  const buttons = [...event.currentTarget.querySelectorAll<HTMLButtonElement>('button:enabled')];
  const middles = buttons.map(button => {
    const { left, top, width, height } = button.getBoundingClientRect();
    return { x: left + width / 2, y: top + height / 2 };
  });
  const next = findNextByArrow(
    middles,
    buttons.findIndex(button => button.matches(':focus')),
    event.key,
  );
  event.preventDefault();
  buttons[next]?.focus();
}
