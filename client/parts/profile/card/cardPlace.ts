import { type Box, keepInView, type Point, type Size } from '#ui/layers/placement.ts';

const HOVER: Size = { width: 280, height: 360 };

/** The side of the window with more room decides on which side of its owner a card stands. */
const besideX = ({ left, right }: Box, width: number, gap: number, view: Size) =>
  left > view.width / 2 ? left - width - gap : right + gap;

/** The card shown on hover. Its place is that of the tallest one, so that it does not move while its texts arrive. */
export const hoverCardPlace = (owner: Box, _card: Size, view: Size): Point =>
  keepInView({ x: besideX(owner, HOVER.width, 10, view), y: owner.top }, HOVER, view);

/** The window's title bar lies above everything, also above the card. */
const BELOW_TITLE_BAR = 48;

/** The full card, which opens upwards where there is no room below. */
export function profileCardPlace(owner: Box, card: Size, view: Size): Point {
  const isTooLow = owner.top + card.height > view.height - 8;
  const y = isTooLow ? owner.top - card.height - 8 : owner.top;
  const corner = keepInView({ x: besideX(owner, card.width, 8, view), y }, card, view);
  return { x: corner.x, y: Math.max(corner.y, BELOW_TITLE_BAR) };
}
