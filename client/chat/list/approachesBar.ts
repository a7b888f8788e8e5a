/** After a pause this long, the mouse is no longer on its way to the bar. */
const RESTS_MS = 100;

export type MousePoint = { readonly x: number; readonly y: number; readonly at: number };

type Boxes = {
  readonly row: Pick<DOMRect, 'bottom'>;
  readonly bar: Pick<DOMRect, 'left' | 'top' | 'bottom'>;
};

/**
 * True if the mouse is moving towards the action bar of a row, even though it is over another row: either one that the bar
 * partly covers, or one that a new message has just pushed under the mouse.
 */
export function approachesBar({ row, bar }: Boxes, from: MousePoint, to: MousePoint): boolean {
  const distance = ({ x, y }: MousePoint) =>
    Math.hypot(Math.max(bar.left - x, 0), Math.max(y - bar.bottom, 0));
  const isPushed = from.y > row.bottom && to.at - from.at < RESTS_MS;
  // At least half of the movement must be towards the bar. When the mouse moves up or down the list, it also
  // drifts a little to the side.
  const isAimed = distance(from) - distance(to) > Math.hypot(to.x - from.x, to.y - from.y) / 2;
  return to.y > bar.top && (to.y < bar.bottom || isPushed) && isAimed;
}
