import type { DenLayout, DenWindow, WallName } from '#contract/places/denLayout.ts';
import { denHalfSize } from '#rules/den/room/size.ts';
import {
  denWindows,
  MAX_WINDOWS,
  sortWindows,
  WALL_NAMES,
  WINDOW_MARGIN,
  type WindowInWall,
  windowsInvalid,
} from '#rules/den/room/windows.ts';
import type { EditResult } from './edit.ts';

/** Returns the den with these windows, and selects one of them. Null if they overlap or don't fit. */
function withWindows(den: DenLayout, windows: readonly DenWindow[], selected: WindowInWall): EditResult {
  if (windowsInvalid(windows, denHalfSize(den))) return null;
  const sorted = sortWindows(windows);
  const windowIndex = sorted.findIndex(({ x, wall }) => x === selected.x && wall === selected.wall);
  return { den: { ...den, windows: sorted }, windowIndex };
}

/** Adds a window in the first free space of a wall. */
export function addDenWindow(den: DenLayout, wall: WallName, w: number): EditResult {
  const windows = denWindows(den);
  if (windows.length >= MAX_WINDOWS) return { notice: `A room holds up to ${MAX_WINDOWS} windows.` };
  const limit = denHalfSize(den) - WINDOW_MARGIN - w / 2;
  for (let x = Math.ceil(-limit * 2) / 2 + 0; x <= limit; x += 0.5) {
    const added = withWindows(den, [...windows, { x, w, wall }], { x, w, wall });
    if (added) return added;
  }
  const side = WALL_NAMES[wall].toLowerCase();
  return {
    notice: `There is no free space on the ${side} wall for that window. Remove or shrink one first.`,
  };
}

/** Resizes a window, or moves it along its wall or to another wall. */
export function changeWindow(den: DenLayout, index: number, change: Partial<WindowInWall>): EditResult {
  const windows = denWindows(den);
  const window = windows[index];
  if (!window) return null;
  const changed = { ...window, ...change };
  return (
    withWindows(den, windows.with(index, changed), changed) ?? {
      notice: 'That would overlap another window or leave the wall.',
    }
  );
}

export const deleteWindow = (den: DenLayout, index: number): EditResult => ({
  den: { ...den, windows: denWindows(den).toSpliced(index, 1) },
  windowIndex: null,
});
