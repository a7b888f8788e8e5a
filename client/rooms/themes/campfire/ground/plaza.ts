import { BufferGeometry, Float32BufferAttribute, type MeshStandardMaterial } from 'three';
import type { RoomKit } from '../../kit/roomKit.ts';

/** Distance from the middle of the plaza to its corners. */
export const PLAZA_RADIUS = 6.4;
const HEIGHT = 0.015;
/**
 * The number of stones in a row of the texture, the number of rows, and how many times the texture
 * repeats across the plaza.
 */
const PICTURE = { across: 13, rows: 19, times: 3 };
const STONE = (2 * PLAZA_RADIUS) / PICTURE.times / PICTURE.across;
const ROW = (2 * PLAZA_RADIUS) / PICTURE.times / PICTURE.rows;
const { PI } = Math;
/** Render order of the ground. Earth and stones are so close to the grass that the depth buffer can't sort them. */
export const GROUND_ORDER = { earth: -2, stones: -1 } as const;

/**
 * Returns the distance from a point to the nearest side of the hexagon around the fire. Negative outside the
 * hexagon. One side faces +x.
 */
function insidePlaza(x: number, z: number): number {
  const sides = [0, PI / 3, (2 * PI) / 3].map(turn => Math.abs(x * Math.cos(turn) + z * Math.sin(turn)));
  return PLAZA_RADIUS * Math.cos(PI / 6) - Math.max(...sides);
}

/**
 * Lays small stones in rings around the fire, within the hexagon. Earth is visible where the hexagon's edge cuts a ring.
 */
export function layPlaza(kit: RoomKit, stones: MeshStandardMaterial): void {
  const positions: number[] = [];
  const uvs: number[] = [];
  const index: number[] = [];
  for (let ring = 0; ring < PLAZA_RADIUS / ROW; ring++) {
    const count = Math.max(5, Math.round((2 * PI * (ring + 0.5) * ROW) / STONE));
    for (let stone = 0; stone < count; stone++) {
      const at = ((stone + 0.5 * (ring % 2)) / count) * 2 * PI;
      const middle = (ring + 0.5) * ROW;
      if (insidePlaza(Math.sin(at) * middle, Math.cos(at) * middle) < ROW / 2) continue;
      const first = positions.length / 3;
      for (const out of [0, 1])
        for (const side of [-0.5, 0.5]) {
          const angle = at + (side / count) * 2 * PI;
          // The outer edge of each stone is straight, so the middle of that edge must reach the next ring.
          const row = out === 0 ? ring : (ring + 1) / Math.cos(PI / count);
          const radius = row * ROW;
          positions.push(Math.sin(angle) * radius, HEIGHT, Math.cos(angle) * radius);
          uvs.push((stone + 0.5 + side) / PICTURE.across / PICTURE.times, row / PICTURE.rows / PICTURE.times);
        }
      index.push(...[0, 2, 1, 1, 2, 3].map(corner => first + corner));
    }
  }
  const shape = kit.track(new BufferGeometry());
  shape.setAttribute('position', new Float32BufferAttribute(positions, 3));
  shape.setAttribute('uv', new Float32BufferAttribute(uvs, 2));
  shape.setIndex(index);
  shape.computeVertexNormals();
  const plaza = kit.mesh(shape, stones, [0, 0, 0]);
  plaza.castShadow = false;
  plaza.renderOrder = GROUND_ORDER.stones;
}
