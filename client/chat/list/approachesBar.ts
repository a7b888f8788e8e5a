/** Whoever has not moved the mouse for so long is not on their way any more. */
const RESTS_MS = 100;

export type MousePoint = { readonly x: number; readonly y: number; readonly at: number };

type Placed = {
  readonly row: Pick<DOMRect, 'bottom'>;
  readonly bar: Pick<DOMRect, 'left' | 'top' | 'bottom'>;
};

/**
 * Whether the mouse is on its way to the action bar of a row, though it is over another one by now: over the one before,
 * which the bar covers, too, or over one that a new message has just pushed under it.
 */
export function approachesBar({ row, bar }: Placed, from: MousePoint, to: MousePoint): boolean {
  const distance = ({ x, y }: MousePoint) =>
    Math.hypot(Math.max(bar.left - x, 0), Math.max(y - bar.bottom, 0));
  const isPushed = from.y > row.bottom && to.at - from.at < RESTS_MS;
  return to.y > bar.top && (to.y < bar.bottom || isPushed) && distance(to) < distance(from);
}
