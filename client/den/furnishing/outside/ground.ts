/*
 * Builds the strip of land just outside a wall, with plants, houses or sand depending on the view.
 * createRows first describes everything as plain rows of shape, colour, position, size and
 * rotation; plantGround then turns the rows into meshes with unlit materials cached by colour.
 * Daylight selects most colours, and the random source decides places, sizes and variations, so
 * the order of its calls affects the result. Larger z is farther from the den.
 */
import {
  BoxGeometry,
  ConeGeometry,
  CylinderGeometry,
  IcosahedronGeometry,
  type Mesh,
  PlaneGeometry,
} from 'three';
import type { DenView } from '#contract/places/denLayout.ts';
import { FACING_UP } from '#rooms/themes/kit/sheets.ts';
import { createPieceBuilder, type Piece, type Triple } from '#scene/pieces.ts';
import type { Random } from '../surfaces/strokes.ts';
import { shade } from '../toolkit/colors.ts';
import type { PropToolkit } from '../toolkit/propToolkit.ts';
import { BUSHES, type ByDaylight, type Daylight, FIRS, getFlowerColor, MEADOW } from './sky.ts';

/**
 * The shapes have a side, height or radius of 1, so a row's size gives the real measurements. For
 * balls and cones it sets the radius, not the diameter.
 */
const SHAPES = {
  sheet: () => new PlaneGeometry(1, 1),
  trunk: () => new CylinderGeometry(0.75, 1, 1, 6),
  cone: () => new ConeGeometry(1, 1, 9),
  ball: () => new IcosahedronGeometry(1, 2),
  box: () => new BoxGeometry(1, 1, 1),
};
/** A piece of the land outside. Its material is unlit, so the painted colour is the final one. */
type Row = Piece<keyof typeof SHAPES, string>;

const GROUND = 0.12;
const SOILS: Readonly<Record<DenView, ByDaylight>> = {
  sea: { day: '#5f9bb8', rain: '#566868', night: '#22304a' },
  city: { day: '#7a6670', rain: '#4a4f55', night: '#1c1e32' },
  forest: MEADOW,
  rain: MEADOW,
  garden: MEADOW,
};
const SAND: ByDaylight = { day: '#e9d4a6', rain: '#a39a86', night: '#4a4a58' };
const BARK: ByDaylight = { day: '#4b3626', rain: '#3a3028', night: '#120f0c' };
const HOUSES: ByDaylight = { day: '#8e6f78', rain: '#5a636b', night: '#161a2e' };

const each = (count: number, make: (at: number) => readonly Row[]): readonly Row[] =>
  Array.from({ length: count }, (_, at) => make(at)).flat();
const even = (size: number): Triple => [size, size, size];

/** Where to put a plant or house in front of the wall, and its size. */
type Spot = { readonly x: number; readonly z: number; readonly size: number };

function fir({ x, z, size }: Spot, light: Daylight, random: Random): readonly Row[] {
  const color = FIRS[random() > 0.5 ? 1 : 0][light];
  return [
    ['trunk', BARK[light], [x, GROUND + 0.25 * size, z], [0.08, 0.5 * size, 0.08]],
    ...[0, 1, 2].map((tier): Row => {
      // Higher tiers are narrower. At size 1 the radii are 0.58, 0.44 and 0.30, and the cones,
      // each 1.1 high, are centred 0.75, 1.35 and 1.95 above the ground. Each overlaps the next by
      // 0.5, so no gap shows, and the lowest hides the top of the trunk.
      const radius = (1.05 - 0.25 * tier) * 0.55 * size;
      const at = [x, GROUND + size * (0.75 + 0.6 * tier), z] as const;
      return ['cone', shade(color, 0.85 + 0.2 * tier), at, [radius, 1.1 * size, radius], [0, 0.5 * tier, 0]];
    }),
  ];
}

function bush({ x, z, size }: Spot, random: Random): readonly Row[] {
  const color = BUSHES[random() > 0.5 ? 1 : 0];
  return [
    ['ball', color, [x, GROUND + 0.3 * size, z], even(0.45 * size)],
    ['ball', shade(color, 1.2), [x - 0.1 * size, GROUND + 0.42 * size, z - 0.08 * size], even(0.35 * size)],
    ...each(3, flower => {
      // The flowers sit on the side towards the den, where z is smaller.
      const at = [
        x + 0.5 * size * (random() - 0.5),
        GROUND + 0.35 * size + 0.3 * random(),
        z - 0.4 * size,
      ] as const;
      return [['ball', getFlowerColor(flower + Math.floor(x)), at, even(0.05)]];
    }),
  ];
}

const FLOORS = [0, 1, 2];
const AXES = [-1, 0, 1];

/** Creates a house whose roof stays below the skyline, and whose windows face the den. */
function house({ x, z, size }: Spot, light: Daylight, random: Random): readonly Row[] {
  // Sizes run from 0.6 to 1.5, so houses are 1.18 to 1.9 high. Even the lowest row of windows,
  // centred 0.72 below the roof, stays above the ground.
  const [width, height] = [0.9 + 0.6 * size, 0.7 + 0.8 * size];
  const color = shade(HOUSES[light], 0.8 + 0.4 * random());
  return [
    ['box', color, [x, GROUND + height / 2, z + 1], [width, height, 0.9]],
    ['box', shade(color, 0.7), [x, GROUND + height, z + 1], [width + 0.08, 0.06, 0.98]],
    ['box', shade(color, 0.7), [x + 0.25 * width, GROUND + height + 0.12, z + 0.8], [0.16, 0.24, 0.16]],
    ...FLOORS.flatMap(floor =>
      AXES.map((axis): Row => {
        const isLit = random() < (light === 'night' ? 0.6 : 0.25);
        // This number is drawn for dark windows too, so each window uses two random numbers
        // whether it is lit or not.
        const lamp = random() > 0.3 ? '#ffd68c' : '#aad7ff';
        // The front of the house is at z + 0.55. The windows lie 0.01 before it, so the two
        // surfaces don't flicker through each other.
        const at = [x + 0.28 * width * axis, GROUND + height - 0.2 - 0.26 * floor, z + 0.54] as const;
        // A plane faces +z by default; half a turn makes it face the den.
        return ['sheet', isLit ? lamp : shade(color, 0.55), at, [0.12, 0.16, 1], [0, Math.PI, 0]];
      }),
    ),
  ];
}

function createRows(view: DenView, light: Daylight, wall: number, random: Random): readonly Row[] {
  // Spots lie 0.9 to 3.3 beyond the wall, on soil that reaches 3.6 beyond it.
  const spot = (): Spot => ({
    x: -10 + 20 * random(),
    z: wall + 0.9 + 2.4 * random(),
    size: 0.6 + 0.9 * random(),
  });
  const soil: Row = [
    'sheet',
    (SOILS[view] ?? MEADOW)[light],
    [0, GROUND, wall + 1.8],
    [40, 3.6, 1],
    FACING_UP,
  ];
  switch (view) {
    case 'sea':
      // The sand covers the first 1.1 beyond the wall, and lies slightly higher than the soil so
      // that the two don't flicker.
      return [soil, ['sheet', SAND[light], [0, GROUND + 0.005, wall + 0.55], [40, 1.1, 1], FACING_UP]];
    case 'city':
      return [soil, ...each(12, () => house(spot(), light, random))];
    case 'garden':
      return [soil, ...each(14, () => bush(spot(), random))];
    // Covers forest and rain. A view missing from SOILS would also get firs, on the meadow colour.
    default:
      return [soil, ...each(16, () => fir(spot(), light, random))];
  }
}

/** Creates the strip of land between a wall and the painted scenery. */
export function plantGround(
  tools: PropToolkit,
  { view, light, wall, random }: { view: DenView; light: Daylight; wall: number; random: Random },
): readonly Mesh[] {
  const pieces = createPieceBuilder(SHAPES);
  const meshes = pieces.build('ground', createRows(view, light, wall, random), color =>
    tools.cachedMaterial(`outside ${color}`, () => tools.unlit({ color })),
  );
  for (const { geometry } of meshes) tools.track(geometry);
  return meshes;
}
