/*
 * Turns the campfire paths, the clearings and the plaza into one mesh of earth laid over the
 * terrain. Each of them becomes a strip, a list of rows with five points, where a point holds its
 * place and its opacity. layTrails flattens the strips into vertex arrays, adds the terrain's
 * height and joins neighbouring rows with triangles. Irregular edges and shades are computed from
 * positions and seeds, so building again gives the same ground.
 */
import { BufferGeometry, Float32BufferAttribute, type MeshStandardMaterial } from 'three';
import { CAMPFIRE_PATHS, campfireEarthHeight } from '#rules/rooms/campfire.ts';
import { toRadians } from '#rules/rooms/floor.ts';
import type { RoomKit } from '../../kit/roomKit.ts';
import { CLEARINGS } from './clearings.ts';
import { GROUND_ORDER, PLAZA_RADIUS } from './plaza.ts';

type Trodden = readonly [x: number, z: number, alpha: number];

const { sin, cos, PI } = Math;
const LIFT = 0.03;
const START = 4.6;
const STEP = 0.35;
const SPOKES = 48;

const hash = (value: number) => {
  const large = sin(127.1 * value) * 43758.5453;
  return large - Math.floor(large);
};
/** Returns irregular values for the edges of trails and clearings. */
const wobble = (value: number) =>
  0.55 * sin(1.7 * value) + 0.3 * sin(4.3 * value + 1) + 0.15 * (2 * hash(Math.floor(3 * value)) - 1);

/** Returns rows of five points across a trail. */
function trailRows({ angle, length }: (typeof CAMPFIRE_PATHS)[number]): Trodden[][] {
  const [ahead, aside] = [sin(toRadians(angle)), cos(toRadians(angle))];
  // Rounds up, so that rows are at most STEP apart and the last one ends at length. For a length
  // of 10, 5.4 / 0.35 gives 16 steps, which are 17 rows 0.3375 apart. The length has to exceed
  // START, because 0 steps would mean 0 / 0.
  const steps = Math.ceil((length - START) / STEP);
  return Array.from({ length: steps + 1 }, (_, step) => {
    const way = START + (step / steps) * (length - START);
    return (
      [
        [-1, 0],
        [-0.62, 0.95],
        [0, 1],
        [0.62, 0.95],
        [1, 0],
      ] as const
    ).map(([side, alpha]): Trodden => {
      const width = (1.05 + 0.2 * wobble(1.1 * way + angle + 7 * side)) * (Math.abs(side) === 1 ? 1.25 : 1);
      const offset = side * width + 0.3 * sin(0.55 * way + angle);
      return [way * ahead + offset * aside, way * aside - offset * ahead, alpha];
    });
  });
}

/** Returns rows of points from the middle of a clearing to its irregular edge. */
function clearingRows(middle: { x: number; z: number; radius: number }, seed: number): Trodden[][] {
  return Array.from({ length: SPOKES + 1 }, (_, spoke) => {
    const angle = (spoke / SPOKES) * 2 * PI;
    // The last spoke repeats the first one. The modulo gives both the same raggedness, so that the
    // ring closes without a gap.
    const ragged = 1 + 0.13 * wobble((spoke % SPOKES) + 11 * seed);
    return (
      [
        [0, 1],
        [0.45, 1],
        [0.75 * ragged, 0.95],
        [0.9 * ragged, 0.9],
        [1.12 * ragged, 0],
      ] as const
    ).map(([out, alpha]): Trodden => {
      const distance = out * middle.radius;
      return [middle.x + sin(angle) * distance, middle.z + cos(angle) * distance, alpha];
    });
  });
}

/** Draws trails and clearings as earth that fades into the grass. */
export function layTrails(kit: RoomKit, earth: MeshStandardMaterial): void {
  const positions: number[] = [];
  const uvs: number[] = [];
  const colors: number[] = [];
  const index: number[] = [];
  // map passes each clearing's index as its seed. The plaza takes the next number, so its edge
  // differs from theirs.
  const strips = [
    ...CAMPFIRE_PATHS.map(trailRows),
    ...CLEARINGS.map(clearingRows),
    clearingRows({ x: 0, z: 0, radius: PLAZA_RADIUS }, CLEARINGS.length),
  ];
  for (const rows of strips)
    for (const [at, row] of rows.entries())
      for (const [column, [x, z, alpha]] of row.entries()) {
        const corner = positions.length / 3;
        positions.push(x, campfireEarthHeight(x, z) + LIFT, z);
        // Takes the texture from the place in the room, not from the strip, so that the pattern
        // continues where strips overlap.
        uvs.push(x / 2.6, z / 2.6);
        const shade = 0.82 + 0.18 * hash(31 * Math.floor(1.3 * x) + 17 * Math.floor(1.3 * z));
        colors.push(shade, shade, shade, alpha);
        if (at === 0 || column === 0) continue;
        // For corner 6 of the first strip, a = 0, b = 1 and c = 5, so the triangles are 0, 5, 1
        // and 1, 5, 6.
        const [a, b, c] = [corner - row.length - 1, corner - row.length, corner - 1];
        index.push(a, c, b, b, c, corner);
      }
  const shape = kit.track(new BufferGeometry());
  shape.setAttribute('position', new Float32BufferAttribute(positions, 3));
  shape.setAttribute('uv', new Float32BufferAttribute(uvs, 2));
  shape.setAttribute('color', new Float32BufferAttribute(colors, 4));
  shape.setIndex(index);
  shape.computeVertexNormals();
  const ground = kit.mesh(shape, earth, [0, 0, 0]);
  ground.castShadow = false;
  ground.renderOrder = GROUND_ORDER.earth;
}
