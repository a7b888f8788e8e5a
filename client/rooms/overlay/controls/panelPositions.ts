import { keepInView, type Placement } from '#ui/layers/placement.ts';

/** Distance from the edge of the window, the same as for the room's controls. */
const EDGE = 24;

/** Places a panel at the side of the room, below the header. */
export const BELOW_HEADER: Placement = ({ bottom }, layer, view) =>
  keepInView({ x: view.width - layer.width - EDGE, y: bottom + 10 }, layer, view);

/** Places a panel at the side of the room, above the button that opened it. */
export const ABOVE_FOOT: Placement = ({ top }, layer, view) =>
  keepInView({ x: view.width - layer.width - EDGE, y: top - layer.height - 14 }, layer, view);

/** The toolbar continues this far beyond the button, because the hang-up button is next to it. */
const BEYOND_BUTTON = 40;

/** Places a panel in the middle, above the toolbar. If the toolbar is at one side, the panel moves there too. */
export const ABOVE_BAR: Placement = ({ right, top }, layer, view) => {
  const x = Math.max((view.width - layer.width) / 2, right + BEYOND_BUTTON - layer.width);
  return keepInView({ x, y: top - layer.height - 16 }, layer, view);
};
