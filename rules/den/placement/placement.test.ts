/*
 * Checks where furniture and the TV land when they are dropped, when wall art counts as
 * overlapping, and what happens to a den's contents when its size changes. The expected numbers
 * depend on the sizes in the catalogue and on a default room that reaches 6 m from its middle to
 * each outer wall. Changing either one moves them.
 */
import { expect, test } from 'vitest';
import type { DenItem, DenItemType, DenLayout, DenWall } from '#contract/places/denLayout.ts';
import { localDateText } from '../furniture/figTree.ts';
import { defaultDen } from '../presets.ts';
import { placeDenItem, placeDenTv } from './placeDenItem.ts';
import { resizeDen } from './resizeDen.ts';
import { wallArtOverlaps } from './wallArtOverlaps.ts';
import { mountedWallIndex } from './wallFaces.ts';

const NORTH_SOUTH: DenWall = { x1: 0, z1: -2, x2: 0, z2: 2 };
const EAST_WEST: DenWall = { x1: -2, z1: 0, x2: 2, z2: 0 };

// Each row has the type, the drop (x, z, rotation), an optional interior wall, and the landing
// place. For the sofa in the first row, 1.2 and 0.8 both round to 1 on the half-metre grid, and 5
// quarter turns become 1. The armchair dropped at 0.7 is 0.135 from touching the wall at 0.565,
// within the 0.35 limit, so it leans on it. From 1.2 the gap is 0.635, so it stays on the grid.
test.each<
  [DenItemType, readonly [number, number, number], DenWall | null, readonly [number, number, number]]
>([
  ['sofa', [1.2, 0.8, 5], null, [1, 1, 1]],
  ['sofa', [7, 0, -1], null, [5.9, 0, 3]],
  ['gameTable', [5, 5, 0], null, [4.4, 4.4, 0]],
  ['bookshelf', [-5, 0.3, 0], null, [-5.65, 0.5, 1]],
  ['bookshelf', [0.2, 5, 0], null, [0, 5.65, 2]],
  ['bookshelf', [5.9, 5.9, 0], null, [4.8, 5.65, 2]],
  ['clock', [0.3, 1.9, 0], NORTH_SOUTH, [0.14, 1.6, 1]],
  ['clock', [-0.3, 0, 0], NORTH_SOUTH, [-0.14, 0, 3]],
  ['clock', [0.3, 1.9, 0], { ...NORTH_SOUTH, door: true }, [0.5, 5.8, 2]],
  ['armchair', [0, 0.7, 0], EAST_WEST, [0, 0.565, 0]],
  ['armchair', [0, 1.2, 0], EAST_WEST, [0, 1, 0]],
])('%s dropped at %j with the wall %j lands at %j', (type, [x, z, rot], wall, [landsX, landsZ, landsRot]) => {
  const item = placeDenItem({ walls: wall && [wall] }, { type, x, z, rot });
  expect(item).toEqual({ type, x: landsX, z: landsZ, rot: landsRot });
  // Only wall pieces count as mounted. The armchair that leans on the wall still gives -1, and so
  // does the clock that a wall with a door sends to the outer wall.
  expect(mountedWallIndex(item, wall && [wall])).toBe(type === 'clock' && wall && !wall.door ? 0 : -1);
});

test('a fig tree is planted on the current day', () => {
  expect(placeDenItem({}, { type: 'figTree', x: 0, z: 0, rot: 0 }).planted).toBe(localDateText());
});

test('the TV moves to an outer wall, even if an inner wall is closer', () => {
  expect(placeDenTv({ walls: [NORTH_SOUTH] }, { x: 0.3, z: 0 })).toEqual({ x: 5.85, z: 0, rot: 3 });
});

test('picture frames can hang edge to edge, but not overlap', () => {
  const frame: DenItem = { type: 'wallArt', x: 0, z: -5.8, rot: 0 };
  const overlaps = (change: Partial<DenItem>) => wallArtOverlaps({ ...frame, ...change }, [frame]);
  expect([{ x: 1.1 }, { x: 1.2 }, { heightOffset: 0.9 }, { rot: 2, z: 5.8 } as const].map(overlaps)).toEqual([
    true,
    false,
    false,
    false,
  ]);
  // The index leaves the frame itself out of the comparison, as it would otherwise overlap with
  // its own entry in the list.
  expect(wallArtOverlaps(frame, [frame], 0)).toBe(false);
});

const room = (change: Partial<DenLayout>): DenLayout => ({ ...defaultDen(), items: [], ...change });

test('things on the outer walls move with them when a den grows', () => {
  const shelf: DenItem = { type: 'wallShelf', x: -2.4, z: -5.725, rot: 0 };
  const clock: DenItem = { type: 'clock', x: 0.14, z: 0, rot: 1 };
  const sofa: DenItem = { type: 'sofa', x: 1, z: 1, rot: 0 };
  const resized = resizeDen(room({ items: [shelf, clock, sofa], walls: [NORTH_SOUTH] }), 14);
  // The shelf moves back by 1 m because half the size grows from 6 to 7. The clock hangs on the
  // interior wall, so it stays.
  expect(resized).toMatchObject({
    data: { size: 14, items: [{ ...shelf, z: -6.725 }, clock, sofa], tv: { x: 0, z: -6.85, rot: 0 } },
  });
});

test('a room does not shrink if something is in the way', () => {
  const sofa: DenItem = { type: 'sofa', x: 7, z: 0, rot: 0 };
  const den = room({
    size: 16,
    items: [sofa, sofa, { type: 'clock', x: 6, z: -7.8, rot: 0 }],
    tv: { x: 6, z: -7.85, rot: 0 },
    walls: [{ x1: 6.5, z1: 0, x2: 7.5, z2: 0 }],
    windows: [{ x: 5, w: 3.2 }],
    pendant: { x: 7, z: 0 },
  });
  // Items are listed one by one, so the sofa appears twice. The order is part of the result.
  expect(resizeDen(den, 12)).toEqual({
    blocked: ['Sofa', 'Sofa', 'Wall clock', 'TV', 'Wall', 'Window', 'Hanging lamp'],
  });
});
