import { keepInView, type Placement } from '#ui/layers/placement.ts';

/** As far from the window's edge as the room's own controls. */
const EDGE = 24;

/** At the side of the room, under the header. */
export const BELOW_HEADER: Placement = ({ bottom }, layer, view) =>
  keepInView({ x: view.width - layer.width - EDGE, y: bottom + 10 }, layer, view);

/** At the side of the room, over the button that opened it. */
export const ABOVE_FOOT: Placement = ({ top }, layer, view) =>
  keepInView({ x: view.width - layer.width - EDGE, y: top - layer.height - 14 }, layer, view);

/** The bar goes on beyond the button, with the one that hangs up. */
const BEYOND_BUTTON = 40;

/** In the middle, over the bar. Where that stands to one side, it goes there with the button that opened it. */
export const ABOVE_BAR: Placement = ({ right, top }, layer, view) => {
  const x = Math.max((view.width - layer.width) / 2, right + BEYOND_BUTTON - layer.width);
  return keepInView({ x, y: top - layer.height - 16 }, layer, view);
};
