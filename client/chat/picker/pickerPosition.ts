import type { Box, Size } from '#ui/layers/placement.ts';

type Corner = { readonly top: number; readonly left: number };

/** Minimum distance from the edge of the window and from the anchor. */
const GAP = 8;
const MIN_HEIGHT = 240;

/** Returns the position and size of the media picker, above the right end of its anchor. */
export function getPickerPosition(view: Size, anchor: Pick<Box, 'top' | 'right'>): Corner & Size {
  const width = Math.min(380, view.width - 2 * GAP);
  const maxLeft = view.width - width - GAP;
  const maxHeight = Math.min(420, view.height - 2 * GAP);
  const height = Math.max(MIN_HEIGHT, Math.min(maxHeight, anchor.top - 2 * GAP));
  return {
    top: Math.max(GAP, anchor.top - GAP - height),
    left: Math.min(maxLeft, Math.max(GAP, anchor.right - width)),
    width,
    height,
  };
}
