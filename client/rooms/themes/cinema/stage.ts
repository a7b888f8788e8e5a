/*
 * Puts together the front of the cinema hall from boxes, cylinders and curtains, all through the
 * room kit. The positions derive from the shared hall, stage and screen measurements, mixed with
 * fixed depths near the back wall. buildStage works from the platform to the sides and then to the
 * space above and below the screen. It ends with screwInBulbs, whose bulb mesh and halos it hands
 * to the caller.
 */
import { InstancedMesh, Matrix4, MeshBasicMaterial, type MeshStandardMaterial, SphereGeometry } from 'three';
import { CINEMA_HALL, CINEMA_SCREEN, CINEMA_STAGE } from '#rules/rooms/cinema.ts';
import { SIDES, type Triple } from '#scene/pieces.ts';
import type { Halo } from '../kit/halos.ts';
import type { RoomKit } from '../kit/roomKit.ts';
import { hangCurtain } from './curtains.ts';
import { GOLD } from './hall.ts';

const { halfWidth, halfDepth, height } = CINEMA_HALL;
const { frontZ, height: floor } = CINEMA_STAGE;
/** The frame of bulbs around the screen, one metre outside its edges. */
const FRAME = { x: CINEMA_SCREEN.width / 2 + 1, top: 7.75, z: -13.27 };
const COLUMN_X = 6.22;

/**
 * Both ends are included when the step fits. The small 1e-6 keeps a rounding error from losing the
 * last value: 0.3 / 0.1 is just under 3 in floating point. A step that doesn't fit stops short, so
 * run(-8.9, 9, 0.9) gives 20 values, the last about 8.2.
 */
const run = (from: number, to: number, step: number): number[] =>
  Array.from({ length: Math.floor((to - from) / step + 1e-6) + 1 }, (_, at) => from + at * step);

function screwInBulbs(kit: RoomKit): { bulbs: InstancedMesh; halos: Halo[] } {
  const feet = run(-8.9, 9, 0.9).map((x): Triple => [x, floor - 0.15, frontZ + 0.05]);
  const frame = [
    ...run(0.8, FRAME.top - 0.01, 0.32).flatMap(y =>
      SIDES.map((side): Triple => [side * FRAME.x, y, FRAME.z]),
    ),
    ...run(-FRAME.x, FRAME.x, 0.32).map((x): Triple => [x, FRAME.top, FRAME.z]),
  ];
  const places = [...feet, ...frame];
  const bulbs = new InstancedMesh(
    kit.track(new SphereGeometry(0.045, 10, 7)),
    kit.track(new MeshBasicMaterial({ color: '#fff4dc' })),
    places.length,
  );
  for (const [at, place] of places.entries()) bulbs.setMatrixAt(at, new Matrix4().makeTranslation(...place));
  kit.track(bulbs);
  // One halo for each bulb, at the same place and in the same order as the instances.
  return { bulbs, halos: places.map(at => ({ at, size: 0.66, color: '#ffb066', strength: 0.5 })) };
}

/** Builds the stage and everything around the screen: columns, curtains, gold and lights. */
export function buildStage(kit: RoomKit, velvet: MeshStandardMaterial) {
  // The platform reaches from the back wall at -halfDepth to frontZ, so its depth is a sum and its
  // middle is the average of those two.
  const depth = frontZ + halfDepth;
  const middleZ = (frontZ - halfDepth) / 2;
  kit.box([2 * halfWidth, floor, depth], [0, floor / 2, middleZ], '#2a0d0f');
  kit.box([2 * halfWidth, 0.07, 0.08], [0, floor - 0.02, frontZ], GOLD, 0.03);
  kit.collider([2 * halfWidth, 1.2, depth], [0, 0.6, middleZ]);

  const tall = height - floor;
  for (const side of SIDES) {
    kit.box([0.5, tall, 0.7], [side * COLUMN_X, floor + tall / 2, -13.65], '#3a0a0e', 0.06);
    kit.box([0.06, tall, 0.06], [side * (COLUMN_X + 0.22), floor + tall / 2, -13.31], GOLD, 0.02);
    hangCurtain(kit, velvet, { at: [side * 5.75, floor + 3.5, -13.42], size: [1.4, 7] });
    // The side curtain fills the gap from the column's outer edge, half its width of 0.5 from
    // COLUMN_X, to the side wall.
    const [from, to] = [COLUMN_X + 0.25, halfWidth];
    hangCurtain(kit, velvet, {
      at: [(side * (from + to)) / 2, floor + tall / 2, -13.6],
      size: [to - from, tall],
    });
    const speaker = kit.group(side * 7.2, -12.7, 0, floor);
    kit.box([0.62, 2.1, 0.5], [0, 1.13, 0], '#171019', 0.05, speaker);
    kit.box([0.64, 0.05, 0.52], [0, 2.2, 0], GOLD, 0.02, speaker);
    for (const [y, radius] of [
      [0.75, 0.2],
      [1.3, 0.2],
      [1.78, 0.12],
    ] as const) {
      // A cylinder stands along y, so a quarter turn about x makes its flat end face the hall. The
      // centre at z 0.25 is the cabinet's front face, which leaves half the disc sticking out.
      kit.cylinder(radius, radius, 0.04, [0, y, 0.25], '#3b3145', speaker).rotation.x = Math.PI / 2;
      kit.cylinder(0.6 * radius, 0.5 * radius, 0.05, [0, y, 0.26], '#0d0911', speaker).rotation.x =
        Math.PI / 2;
    }
    for (const footX of SIDES)
      for (const footZ of SIDES)
        kit.cylinder(0.04, 0.03, 0.08, [footX * 0.24, 0.04, footZ * 0.18], GOLD, speaker);
  }

  const top = CINEMA_SCREEN.centreHeight + CINEMA_SCREEN.height / 2;
  const bottom = CINEMA_SCREEN.centreHeight - CINEMA_SCREEN.height / 2;
  kit.box([2 * FRAME.x, 0.1, 0.16], [0, top + 0.22, -13.34], GOLD, 0.03);
  hangCurtain(kit, velvet, {
    at: [0, (top + 0.25 + height) / 2, -13.42],
    size: [2 * FRAME.x, height - top - 0.25],
  });
  const sun = kit.group(0, -13.26, 0, top + 0.3);
  for (let ray = 0; ray < 9; ray++) {
    const beam = kit.box([0.05, 0.62, 0.03], [0, 0, 0], GOLD, 0.012, sun);
    // Nine rays fan out from -1.2 to 1.2 radians. Each is moved 0.46 along its own direction, so
    // its inner end, 0.15 from the centre, is hidden in the gold ellipsoid.
    const turn = (ray - 4) * 0.3;
    beam.rotation.z = turn;
    beam.position.set(-0.46 * Math.sin(turn), 0.46 * Math.cos(turn), 0);
  }
  kit.ellipsoid([0, 0.02, 0], [0.2, 0.2, 0.05], GOLD, sun);
  kit.box([CINEMA_SCREEN.width + 0.4, bottom - floor, 0.1], [0, (bottom + floor) / 2, -13.5], '#1a0709');
  return screwInBulbs(kit);
}
