/*
 * Edits the room itself rather than single pieces: the pendant, the TV, the size and the theme.
 * Each function takes a layout and leaves it unchanged, returning a changed copy, a notice for the
 * owner or null. Moves that end where they began hand back the same layout object.
 */
import type { DenLayout, DenPendant, DenPresetId } from '#contract/places/denLayout.ts';
import { getPhotoBoards, getPhotoPins, pinPhoto } from '#rules/den/photoBoards.ts';
import { placeDenTv, snapCoordinate } from '#rules/den/placement/placeDenItem.ts';
import { resizeDen } from '#rules/den/placement/resizeDen.ts';
import { DEN_PRESETS } from '#rules/den/presets.ts';
import { denPendant } from '#rules/den/room/pendant.ts';
import { DEFAULT_DEN_SIZE, denHalfSize, innerBound } from '#rules/den/room/size.ts';
import { denTv } from '#rules/den/room/tv.ts';
import type { FloorPoint } from '#rules/rooms/floor.ts';
import { type EditResult, isSamePosition } from './edit.ts';

/**
 * Starts from what `denPendant` reports, so fields missing from `change` keep their current
 * values.
 */
export const changePendant = (den: DenLayout, change: Partial<DenPendant>): { readonly den: DenLayout } => ({
  den: { ...den, pendant: { ...denPendant(den), ...change } },
});

export function movePendant(den: DenLayout, { x, z }: FloorPoint): EditResult {
  const bound = innerBound(denHalfSize(den));
  const position = { x: snapCoordinate(x, bound), z: snapCoordinate(z, bound) };
  const pendant = denPendant(den);
  // Compares after snapping, so a drag within one snap step makes no new layout.
  return position.x === pendant.x && position.z === pendant.z ? { den } : changePendant(den, position);
}

export function moveTv(den: DenLayout, point: FloorPoint): EditResult {
  const tv = placeDenTv(den, point);
  return { den: isSamePosition(tv, denTv(den)) ? den : { ...den, tv } };
}

/** Resizes the room, or returns a notice that lists what is in the way. */
export function resizeRoom(den: DenLayout, size: number): EditResult {
  const resized = resizeDen(den, size);
  if ('data' in resized) return { den: resized.data, selection: null };
  // Names each kind of obstacle once and stops at four: Sofa, Sofa, Bed becomes "Sofa, Bed".
  const labels = [...new Set(resized.blocked)].slice(0, 4).join(', ');
  return { notice: `Move or delete these first: ${labels}.` };
}

/** Moves the photos to the theme's own board. If they don't all fit there, the den's current boards replace it. */
function movePhotos(themed: DenLayout, den: DenLayout): DenLayout {
  // Pins the photos one by one, each onto the result of the last. The first that doesn't fit turns
  // the result into null, and `&&` keeps it null for the rest. Without photos, `themed` comes back
  // as it is.
  const moved = getPhotoPins(den).reduce<DenLayout | null>((now, pin) => now && pinPhoto(now, pin), themed);
  const others = themed.items.filter(({ type }) => type !== 'photoBoard');
  return moved ?? { ...themed, items: [...others, ...getPhotoBoards(den)] };
}

/** Furnishes the room with a theme. Keeps the room's size, walls, windows and photos. */
export function applyPreset(den: DenLayout, preset: DenPresetId): EditResult {
  const { data } = DEN_PRESETS[preset];
  const { size, walls, windows } = den;
  // A missing or default size takes the theme's layout as it is. If another size can't hold it,
  // the theme isn't applied.
  const resized = size && size !== DEFAULT_DEN_SIZE ? resizeDen(data, size) : { data };
  if (!('data' in resized)) return null;
  return {
    den: movePhotos({ ...resized.data, ...(walls && { walls }), ...(windows && { windows }) }, den),
    selection: null,
  };
}
