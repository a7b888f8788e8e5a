import { cells, hash, hills, rough, softStep } from './noise.ts';

/** A surface at one point. */
type Spot = {
  /** Red, green and blue from 0 to 1, as displayed. */
  readonly color: readonly [number, number, number];
  /** In units of a pixel's width. */
  readonly height: number;
  readonly roughness: number;
};
/** A surface as a function of a point with coordinates from 0 to 1. It repeats without seams. */
export type Surface = (u: number, v: number) => Spot;

const tinted = (light: number, [red, green, blue]: readonly [number, number, number]) =>
  [light * red, light * green, light * blue] as const;

const PLANK_ROWS = 14;
/** The joints between the planks of each row. */
const joints = Array.from({ length: PLANK_ROWS }, (_, row) =>
  [0, 1, 2].map(at => (at + hash(at, row, 5) * 0.5 + row * 0.37) / 3).map(at => at % 1),
);

/** Light wood that rooms can tint. */
const planks: Surface = (u, v) => {
  const row = Math.floor(v * PLANK_ROWS);
  const across = v * PLANK_ROWS - row;
  const gaps = (joints[row] ?? []).map(joint => (((u - joint) % 1) + 1) % 1);
  const along = Math.min(...gaps);
  const plank = gaps.indexOf(along);
  const toEnd = Math.min(along, ...gaps.map(gap => 1 - gap));
  // In metres, on a floor where the texture is 4 metres wide.
  const edge = Math.min(toEnd * 4, (Math.min(across, 1 - across) * 4) / PLANK_ROWS);
  const seed = row * 3 + plank;
  const grain = rough(u, v, 5, PLANK_ROWS * 9, seed);
  const fibre = hills(u, v, 24, 512, seed);
  const bevel = softStep(0.002, 0.012, edge);
  const light =
    (0.9 + 0.1 * hash(row, plank, 9) - 0.13 * Math.abs(grain - 0.5) * 2 - 0.025 * fibre) *
    (0.5 + 0.5 * bevel);
  const warmth = 0.018 * hash(row, plank, 12);
  return {
    color: tinted(light, [0.86, 0.71 + 0.05 * bevel - warmth, 0.54 + 0.08 * bevel - 2 * warmth]),
    height: 3 * bevel - 0.5 * fibre + 0.6 * grain,
    roughness: 0.5 + 0.16 * grain + 0.3 * (1 - bevel),
  };
};

const plaster: Surface = (u, v) => {
  const trowel = rough(u, v, 7, 5, 3);
  const sand = hills(u, v, 256, 256, 8);
  return {
    color: tinted(0.95 + 0.05 * trowel - 0.02 * sand, [1, 0.985, 0.96]),
    height: 5 * trowel + 0.35 * sand,
    roughness: 0.88 + 0.1 * sand,
  };
};

const SETTS = { across: 13, rows: 19, width: 0.328, depth: 0.225 };

/**
 * Small round paving stones in straight rows. No stone crosses the edge of its cell, so rings of stones can
 * start and end at any of them.
 */
const setts: Surface = (u, v) => {
  const [x, y] = [u * SETTS.across, v * SETTS.rows];
  const [column, row] = [Math.floor(x), Math.floor(y)];
  const chance = (seed: number) => hash(column, row, seed);
  const turn = (chance(1) - 0.5) * 0.16;
  const across = (x - column - 0.5) * SETTS.width + (chance(2) - 0.5) * 0.012;
  const along = (y - row - 0.5) * SETTS.depth + (chance(3) - 0.5) * 0.008;
  // Distance in metres to the edge of the stone, which has round corners.
  const toSide = Math.abs(across + turn * along) - 0.075 - 0.018 * chance(4);
  const toEnd = Math.abs(along - turn * across) - 0.038 - 0.01 * chance(5);
  const inside =
    0.052 - Math.hypot(Math.max(toSide, 0), Math.max(toEnd, 0)) - Math.min(0, Math.max(toSide, toEnd));
  const stone = softStep(-0.004, 0.006, inside);
  const top = softStep(0.008, 0.026, inside);
  const worn = rough(u, v, 26, 38, 4);
  const light = 0.3 + 0.08 * worn + ((0.72 + 0.2 * chance(6)) * (0.62 + 0.38 * top) - 0.3) * stone;
  return {
    color: tinted(light, [1, 0.84 + 0.1 * stone, 0.72 + 0.18 * stone]),
    height: 9 * softStep(-0.004, 0.045, inside) + 1.4 * worn,
    roughness: 0.97 - 0.3 * top * worn,
  };
};

/** Fine furrows along the trunk. */
const bark: Surface = (u, v) => {
  const bend = 0.03 * (rough(u, v, 3, 3, 2) - 0.5);
  const line = 1 - Math.abs(2 * hills(u + bend, v, 22, 3, 6) - 1) * 3;
  const furrow = softStep(0.2, 1, line);
  const fibre = rough(u + bend, v, 48, 4, 7);
  const light = 0.95 - 0.17 * furrow + 0.16 * (fibre - 0.5);
  return {
    color: tinted(light, [1, 0.96 - 0.04 * furrow, 0.92 - 0.05 * furrow]),
    height: 5 * (1 - furrow) + 3 * fibre,
    roughness: 0.96,
  };
};

const trail: Surface = (u, v) => {
  const earth = rough(u, v, 6, 6, 1);
  const { depth, id } = cells(u, v, 34, 40, 31);
  // Only some of the stones stick out of the earth.
  const stone = id > 0.72 ? softStep(0.1, 0.5, depth) : 0;
  const light =
    0.8 + 0.16 * (earth - 0.5) + 0.17 * stone * (id - 0.4) + 0.05 * (hills(u, v, 256, 256, 3) - 0.5);
  return {
    color: tinted(light, [1, 0.96, 0.91]),
    height: 7 * stone + 5 * earth,
    roughness: 0.97 - 0.12 * stone,
  };
};

export const SURFACES = {
  'environment/laminate_floor_02': planks,
  'environment/plastered_wall_02': plaster,
  'campground/cobblestone_floor_04': setts,
  'campground/bark_brown_02': bark,
  'campground/rocky_trail': trail,
};

const SIZE = 1024;

/** Returns three textures of a surface as red, green and blue bytes: colour, normals and roughness. */
export function paintSurface(surface: Surface) {
  const pixels = SIZE * SIZE;
  const pictures = {
    diff: new Uint8Array(pixels * 3),
    normal: new Uint8Array(pixels * 3),
    roughness: new Uint8Array(pixels * 3),
  };
  const heights = new Float32Array(pixels);
  const bytes = (values: readonly number[]) =>
    values.map(value => Math.max(0, Math.min(255, Math.round(value * 255))));
  for (let at = 0; at < pixels; at++) {
    // Images start at the top, texture coordinates at the bottom.
    const v = 1 - (Math.floor(at / SIZE) + 0.5) / SIZE;
    const { color, height, roughness } = surface(((at % SIZE) + 0.5) / SIZE, v);
    pictures.diff.set(bytes(color), at * 3);
    pictures.roughness.set(bytes([roughness, roughness, roughness]), at * 3);
    heights[at] = height;
  }
  const height = (x: number, y: number) => heights[((y + SIZE) % SIZE) * SIZE + ((x + SIZE) % SIZE)] ?? 0;
  for (let y = 0; y < SIZE; y++)
    for (let x = 0; x < SIZE; x++) {
      const right = (height(x + 1, y) - height(x - 1, y)) / 2;
      const up = (height(x, y - 1) - height(x, y + 1)) / 2;
      const length = Math.hypot(right, up, 1);
      const normal = [-right / length, -up / length, 1 / length].map(value => (value + 1) / 2);
      pictures.normal.set(bytes(normal), (y * SIZE + x) * 3);
    }
  return { size: SIZE, pictures };
}
