import { CAMPFIRE_BENCH_ANGLES, CAMPFIRE_BENCH_RADIUS } from '#rules/rooms/campfire.ts';
import { toRadians } from '#rules/rooms/floor.ts';
import type { Triple } from '#scene/pieces.ts';
import type { CampPieces } from './pieces.ts';

/** Angles around the fire, in degrees. */
const POLES = [15, 57, 107, 155, 208, 270, 330];
/** No string of lights hangs between this pole and the next, because it would be in front of the screen. */
const OPEN_AFTER = 155;
const POLE_RADIUS = 7.4;
const LAMP_POSTS = [
  [0, 11],
  [30, 11],
  [84, 10],
  [130, 11],
  [180, 13.5],
  [238, 11],
  [300, 10],
] as const;

const around = (degrees: number, radius: number, y = 0): Triple => [
  Math.sin(toRadians(degrees)) * radius,
  y,
  Math.cos(toRadians(degrees)) * radius,
];

/** Builds the benches around the fire, the lights above them, and a lamp at every trail. */
export function buildFireside({ logBench, pole, lampPost, lights }: CampPieces): void {
  for (const degrees of CAMPFIRE_BENCH_ANGLES) {
    const [x, , z] = around(degrees, CAMPFIRE_BENCH_RADIUS);
    logBench({ x, y: 0.27, z, heading: toRadians(degrees), length: 2.2 });
  }
  for (const [at, degrees] of POLES.entries()) {
    const [x, , z] = around(degrees, POLE_RADIUS);
    pole(x, z, 4.6, -0.04, toRadians(degrees));
    const next = POLES[(at + 1) % POLES.length] ?? 0;
    if (degrees !== OPEN_AFTER)
      lights.hang({ from: around(degrees, POLE_RADIUS, 4.4), to: around(next, POLE_RADIUS, 4.4), sag: 0.7 });
  }
  for (const [degrees, distance] of LAMP_POSTS) {
    const [ahead, aside] = [Math.sin(toRadians(degrees)), Math.cos(toRadians(degrees))];
    lampPost(
      distance * ahead + 1.4 * aside,
      distance * aside - 1.4 * ahead,
      toRadians(degrees) + Math.PI / 2,
    );
  }
}
