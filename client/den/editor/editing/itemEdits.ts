import type { DenItem, DenItemType, DenLayout } from '#contract/places/denLayout.ts';
import { DEN_CATALOG } from '#rules/den/furniture/catalog.ts';
import { DEFAULT_LABEL_TEXT } from '#rules/den/furniture/itemFields.ts';
import { placeDenItem } from '#rules/den/placement/placeDenItem.ts';
import { quarterTurns } from '#rules/den/placement/quarterTurns.ts';
import { wallArtOverlaps } from '#rules/den/placement/wallArtOverlaps.ts';
import type { FloorPoint } from '#rules/rooms/floor.ts';
import { type EditResult, isSamePosition, replaceItem } from './edit.ts';

const FRAMES_OVERLAP = { notice: 'Place wall frames apart so they do not overlap.' };

function addItem(den: DenLayout, item: DenItem): EditResult {
  if (wallArtOverlaps(item, den.items)) return FRAMES_OVERLAP;
  return {
    den: {
      ...den,
      items: [...den.items, item],
      // The owner has added a photo board, so the den no longer gets an automatic one.
      ...(item.type === 'photoBoard' && { photoBoardInitialized: true }),
    },
    selection: { kind: 'item', index: den.items.length },
  };
}

/** Replaces a piece with its changed version, unless a picture frame would then overlap another one. */
export const updateItem = (den: DenLayout, index: number, item: DenItem): EditResult =>
  wallArtOverlaps(item, den.items, index) ? FRAMES_OVERLAP : { den: replaceItem(den, index, item) };

export const placeItem = (den: DenLayout, type: DenItemType, point: FloorPoint): EditResult =>
  addItem(den, {
    ...placeDenItem(den, { type, ...point, rot: 0 }),
    ...(type === 'photoBoard' && { pins: [] }),
    ...(type === 'wallLabel' && { text: DEFAULT_LABEL_TEXT }),
  });

export function moveItem(den: DenLayout, index: number, point: FloorPoint): EditResult {
  const item = den.items[index];
  if (!item) return null;
  const placed = placeDenItem(den, { ...item, ...point });
  // During a drag, many points snap to the piece's current position.
  if (isSamePosition(placed, item)) return { den };
  return updateItem(den, index, { ...item, ...placed });
}

/** Adds a copy beside the piece. The photos stay on the original board. */
export function duplicateItem(den: DenLayout, index: number): EditResult {
  const item = den.items[index];
  if (!item) return null;
  const place = placeDenItem(den, { ...item, x: item.x + 1, z: item.z + 0.5 });
  return addItem(den, { ...item, ...place, ...(item.type === 'photoBoard' && { pins: [] }) });
}

/** Turns a piece by 90 degrees. Pieces that stand against a wall always face the room, so they can't be turned. */
export function rotateItem(den: DenLayout, index: number): EditResult {
  const item = den.items[index];
  if (!item || DEN_CATALOG[item.type].wall) return null;
  return { den: replaceItem(den, index, { ...item, rot: quarterTurns(item.rot + 1) }) };
}

export const deleteItem = (den: DenLayout, index: number): EditResult => ({
  den: { ...den, items: den.items.toSpliced(index, 1) },
  selection: null,
});

export const deleteAllItems = (den: DenLayout): EditResult => ({
  den: { ...den, items: [] },
  selection: null,
});
