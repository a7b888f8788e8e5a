export type PanelWidth = {
  /** Where the panel stands; its handle is at the other side. */
  readonly side: 'left' | 'right';
  readonly width: number;
  readonly min: number;
  readonly max: number;
  /** What a double click brings back. */
  readonly usual: number;
};

const STEP = 10;
const LARGE_STEP = 40;

const within = ({ min, max }: PanelWidth, width: number) => Math.round(Math.max(min, Math.min(max, width)));

/** The width after the handle was moved to the right by so many pixels. */
export const widthAfterDrag = (panel: PanelWidth, dx: number): number =>
  within(panel, panel.width + (panel.side === 'left' ? dx : -dx));

/** The width that a key on the handle asks for. */
export function widthForKey(
  panel: PanelWidth,
  { key, shiftKey }: { key: string; shiftKey: boolean },
): number | undefined {
  const step = shiftKey ? LARGE_STEP : STEP;
  if (key === 'ArrowLeft') return widthAfterDrag(panel, -step);
  if (key === 'ArrowRight') return widthAfterDrag(panel, step);
  return key === 'Home' ? panel.usual : undefined;
}
