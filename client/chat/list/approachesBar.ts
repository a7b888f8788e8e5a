import type { Point } from '#ui/layers/placement.ts';

/**
 * True if the mouse is moving towards the action bar of a message, even though it is over the message above, which the bar
 * partly covers.
 */
export function approachesBar(
  bar: Pick<DOMRect, 'left' | 'top' | 'bottom'>,
  from: Point,
  to: Point,
): boolean {
  const distance = ({ x, y }: Point) => Math.hypot(Math.max(bar.left - x, 0), Math.max(y - bar.bottom, 0));
  // At least half of the movement must be towards the bar. When the mouse moves up or down the list, it also
  // drifts a little to the side.
  const isAimed = distance(from) - distance(to) > Math.hypot(to.x - from.x, to.y - from.y) / 2;
  return to.y > bar.top && to.y < bar.bottom && isAimed;
}
