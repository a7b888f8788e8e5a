import type { DenItem, DenItemType, DenLayout, DenWall, WallName } from '#contract/places/denLayout.ts';
import { DEN_CATALOG } from '#rules/den/furniture/catalog.ts';
import { placeDenItem } from '#rules/den/placement/placeDenItem.ts';
import { defaultDen } from '#rules/den/presets.ts';
import { DOOR_STYLES } from '#rules/den/room/walls.ts';
import { wallToPlan } from '#rules/den/room/windows.ts';
import { isKeyOf } from '#rules/keys.ts';

const SIZE = 24;
const GAP = 0.3;

/**
 * The parts of the outer walls where furniture is placed. The middle of each wall has a window or the TV,
 * and the corners stay empty.
 */
const STRETCHES = (['N', 'E', 'S', 'W'] as const).flatMap(wall =>
  [
    [-9.4, -1.6],
    [1.6, wall === 'N' ? 7.5 : 9.4],
  ].map(([from = 0, to = 0]) => ({ wall, from, to })),
);

const TYPES = Object.keys(DEN_CATALOG).filter(type => isKeyOf(DEN_CATALOG, type));

/** Places every piece that belongs on a wall, side by side around the room. */
function alongTheWalls(types: readonly DenItemType[]): readonly DenItem[] {
  const free = STRETCHES.map(stretch => ({ ...stretch }));
  return types.map(type => {
    const { w } = DEN_CATALOG[type];
    const stretch = free.find(({ from, to }) => to - from >= w);
    if (!stretch) throw new Error(`The showroom has no wall left for ${type}.`);
    const along = stretch.from + w / 2;
    stretch.from += w + GAP;
    return placeOnWall(type, stretch.wall, along);
  });
}

/** Snaps a piece to its wall, but keeps its exact position along the wall, so that all pieces fit. */
function placeOnWall(type: DenItemType, wall: WallName, along: number): DenItem {
  const point = wallToPlan(wall, along, SIZE / 2);
  const item = placeDenItem({ size: SIZE }, { type, ...point, rot: 0 });
  const exact = Math.round(along * 100) / 100;
  const { x, z } = wallToPlan(wall, exact, 0);
  return item.rot % 2 === 0 ? { ...item, x } : { ...item, z };
}

const inRows = (types: readonly DenItemType[]): readonly DenItem[] =>
  types.map((type, index) => {
    const [column, row] = [index % 6, Math.floor(index / 6)];
    return placeDenItem({ size: SIZE }, { type, x: column * 3 - 7.5, z: row * 3 - 9, rot: 0 });
  });

/** One long wall with a doorway for each door style. */
const doors: readonly DenWall[] = Object.keys(DOOR_STYLES).flatMap((style, index) => {
  if (!isKeyOf(DOOR_STYLES, style)) return [];
  const x = index * 3 - 9;
  return [
    { x1: x, z1: 1.5, x2: x + 1, z2: 1.5 },
    { x1: x + 1, z1: 1.5, x2: x + 3, z2: 1.5, door: true, style },
  ];
});

/** The largest possible den, with one of every piece of furniture and every door, and windows on all four sides. */
export const showroom: DenLayout = {
  ...defaultDen(),
  size: SIZE,
  items: [
    ...alongTheWalls(TYPES.filter(type => DEN_CATALOG[type].wall)),
    ...inRows(TYPES.filter(type => !DEN_CATALOG[type].wall)),
  ],
  walls: doors,
  windows: [
    { x: 0, w: 2.2, wall: 'S' },
    { x: 9, w: 2.2, wall: 'N' },
    { x: 0, w: 3.2, wall: 'E' },
    { x: 0, w: 1.2, wall: 'W' },
  ],
};
