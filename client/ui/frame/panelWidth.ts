export type PanelWidth = {
  /** Side of the window. The handle is on the opposite side of the panel. */
  readonly side: 'left' | 'right';
  readonly width: number;
  readonly min: number;
  readonly max: number;
  /** Restored by a double-click on the handle, and by the Home key. */
  readonly defaultWidth: number;
};

const STEP = 10;
const LARGE_STEP = 40;

const clamp = ({ min, max }: PanelWidth, width: number) => Math.round(Math.max(min, Math.min(max, width)));

/** Returns the width after dragging the handle `dx` pixels to the right. */
export const getWidthAfterDrag = (panel: PanelWidth, dx: number): number =>
  clamp(panel, panel.width + (panel.side === 'left' ? dx : -dx));

export function getWidthForKey(
  panel: PanelWidth,
  { key, shiftKey }: { key: string; shiftKey: boolean },
): number | undefined {
  const step = shiftKey ? LARGE_STEP : STEP;
  if (key === 'ArrowLeft') return getWidthAfterDrag(panel, -step);
  if (key === 'ArrowRight') return getWidthAfterDrag(panel, step);
  return key === 'Home' ? panel.defaultWidth : undefined;
}
