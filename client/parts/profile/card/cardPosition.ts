import { type Box, keepInView, type Point, type Size } from '#ui/layers/placement.ts';

const HOVER: Size = { width: 280, height: 360 };

/** Returns the x coordinate of a card beside its owner, on the side where the window has more room. */
const getSideX = ({ left, right }: Box, width: number, gap: number, view: Size) =>
  left > view.width / 2 ? left - width - gap : right + gap;

/**
 * Returns the position of the card shown on hover. It is calculated for the tallest card, so that the card doesn't
 * move while its texts load.
 */
export const getHoverCardPosition = (owner: Box, _card: Size, view: Size): Point =>
  keepInView({ x: getSideX(owner, HOVER.width, 10, view), y: owner.top }, HOVER, view);

/** Minimum distance from the top of the window, because its title bar would cover the card. */
const BELOW_TITLE_BAR = 48;

/** Returns the position of the full card. It opens upwards if there is no room below. */
export function getProfileCardPosition(owner: Box, card: Size, view: Size): Point {
  const isTooLow = owner.top + card.height > view.height - 8;
  const y = isTooLow ? owner.top - card.height - 8 : owner.top;
  const corner = keepInView({ x: getSideX(owner, card.width, 8, view), y }, card, view);
  return { x: corner.x, y: Math.max(corner.y, BELOW_TITLE_BAR) };
}
