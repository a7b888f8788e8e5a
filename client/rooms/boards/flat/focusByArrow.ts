import type { KeyboardEvent } from 'react';

/** The middle of something on the screen. */
type Middle = { readonly x: number; readonly y: number };

const WAYS: Readonly<Record<string, Middle>> = {
  ArrowLeft: { x: -1, y: 0 },
  ArrowRight: { x: 1, y: 0 },
  ArrowUp: { x: 0, y: -1 },
  ArrowDown: { x: 0, y: 1 },
};

/** Which of the places an arrow key leads to: the nearest that way, those straight ahead first. −1 when there is none. */
function nextByArrow(places: readonly Middle[], from: number, key: string): number {
  const way = WAYS[key];
  const start = places[from];
  if (!way || !start) return -1;
  let best = -1;
  let least = Number.POSITIVE_INFINITY;
  for (const [at, { x, y }] of places.entries()) {
    const ahead = (x - start.x) * way.x + (y - start.y) * way.y;
    const aside = Math.abs((x - start.x) * way.y) + Math.abs((y - start.y) * way.x);
    const distance = ahead + 3 * aside;
    if (ahead <= 1 || distance >= least) continue;
    best = at;
    least = distance;
  }
  return best;
}

/** Lets the arrow keys lead from button to button as they lie. For a group whose buttons share one tab stop. */
export function focusByArrow(event: KeyboardEvent<Element>): void {
  if (event.ctrlKey || event.metaKey || event.altKey || !WAYS[event.key]) return;
  const buttons = [...event.currentTarget.querySelectorAll<HTMLButtonElement>('button:enabled')];
  const middles = buttons.map(button => {
    const { left, top, width, height } = button.getBoundingClientRect();
    return { x: left + width / 2, y: top + height / 2 };
  });
  const next = nextByArrow(
    middles,
    buttons.findIndex(button => button.matches(':focus')),
    event.key,
  );
  event.preventDefault();
  buttons[next]?.focus();
}
