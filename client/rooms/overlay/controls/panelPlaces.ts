import { keepInView, type Placement } from '#ui/layers/placement.ts';

/** As far from the window's edge as the room's own controls. */
const EDGE = 24;

/** At the side of the room, under the header. */
export const BELOW_HEADER: Placement = ({ bottom }, layer, view) =>
  keepInView({ x: view.width - layer.width - EDGE, y: bottom + 10 }, layer, view);

/** At the side of the room, over the button that opened it. */
export const ABOVE_FOOT: Placement = ({ top }, layer, view) =>
  keepInView({ x: view.width - layer.width - EDGE, y: top - layer.height - 14 }, layer, view);

/** In the middle, over the bar. */
export const ABOVE_BAR: Placement = ({ top }, layer, view) =>
  keepInView({ x: (view.width - layer.width) / 2, y: top - layer.height - 16 }, layer, view);
