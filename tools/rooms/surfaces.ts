import { cells, hash, hills, rough, softStep } from './noise.ts';

/** What a surface is like at one place. */
type Spot = {
  /** Red, green and blue, from 0 to 1, as they are shown. */
  readonly color: readonly [number, number, number];
  /** In widths of a pixel. */
  readonly height: number;
  readonly roughness: number;
};
/** A surface as a function of a place from 0 to 1, which continues where it ends. */
export type Surface = (u: number, v: number) => Spot;

const tinted = (light: number, [red, green, blue]: readonly [number, number, number]) =>
  [light * red, light * green, light * blue] as const;

const PLANK_ROWS = 14;
/** Where the planks of a row meet. */
const joints = Array.from({ length: PLANK_ROWS }, (_, row) =>
  [0, 1, 2].map(at => (at + hash(at, row, 5) * 0.5 + row * 0.37) / 3).map(at => at % 1),
);

/** Light wood: rooms tint it. */
const planks: Surface = (u, v) => {
  const row = Math.floor(v * PLANK_ROWS);
  const across = v * PLANK_ROWS - row;
  const gaps = (joints[row] ?? []).map(joint => (((u - joint) % 1) + 1) % 1);
  const along = Math.min(...gaps);
  const plank = gaps.indexOf(along);
  const toEnd = Math.min(along, ...gaps.map(gap => 1 - gap));
  // In metres of a floor on which the square is 4 metres wide.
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

const cobbles: Surface = (u, v) => {
  const { depth, id } = cells(u, v, 11, 15, 21);
  const dome = softStep(0, 0.4, depth);
  const worn = rough(u, v, 24, 24, 4);
  const top = softStep(-0.02, 0.1, depth);
  const light = (0.78 + 0.2 * id) * (0.93 + 0.1 * worn) * (0.42 + 0.58 * top);
  return {
    // Earth shows between the stones.
    color: tinted(light, [1, 0.88 + 0.085 * top, 0.78 + 0.15 * top]),
    height: 17 * dome + 2 * worn,
    roughness: 0.95 - 0.25 * dome * worn,
  };
};

const bark: Surface = (u, v) => {
  const bend = 0.05 * (rough(u, v, 2, 6, 2) - 0.5);
  const groove = softStep(0.1, 0.5, Math.abs(2 * rough(u + bend, v, 14, 5, 6) - 1) * 2);
  const light = 0.72 + 0.24 * groove + 0.08 * (hills(u, v, 96, 24, 7) - 0.5);
  return {
    color: tinted(light, [1, 0.93 + 0.03 * groove, 0.87 + 0.05 * groove]),
    height: 11 * groove + 1.5 * hills(u, v, 64, 16, 9),
    roughness: 0.96,
  };
};

const trail: Surface = (u, v) => {
  const earth = rough(u, v, 6, 6, 1);
  const { depth, id } = cells(u, v, 34, 40, 31);
  // Only some of the stones come through the earth.
  const stone = id > 0.72 ? softStep(0.1, 0.5, depth) : 0;
  const light =
    0.8 + 0.16 * (earth - 0.5) + 0.17 * stone * (id - 0.4) + 0.05 * (hills(u, v, 256, 256, 3) - 0.5);
  return {
    color: tinted(light, [1, 0.96, 0.91]),
    height: 7 * stone + 5 * earth,
    roughness: 0.97 - 0.12 * stone,
  };
};

/** The floors, walls and grounds of the rooms, by where they lie. */
export const SURFACES = {
  'environment/laminate_floor_02': planks,
  'environment/plastered_wall_02': plaster,
  'campground/cobblestone_floor_04': cobbles,
  'campground/bark_brown_02': bark,
  'campground/rocky_trail': trail,
};

const SIZE = 1024;

/** The three pictures of a surface as red, green and blue bytes: its colour, its slopes and its roughness. */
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
    // Pictures begin at the top, places at the bottom.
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
