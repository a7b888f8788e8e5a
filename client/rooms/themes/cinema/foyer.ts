/*
 * Furnishes the highest level of the hall with a rug, two loveseats around a table, a lamp, a rope
 * barrier, doors, a snack counter and a popcorn cart. Most pieces are lists of parts in their own
 * coordinates, added to a group that stands at TOP_LEVEL, so a part's height counts from that
 * floor. Colliders are different: they use room coordinates and heights from 0. The lamp and the
 * cart return their halos, which furnishFoyer passes on together with one for the sign above the
 * doors.
 */
import { BoxGeometry, CatmullRomCurve3, RepeatWrapping, TubeGeometry, Vector3 } from 'three';
import { CINEMA_HALL, CINEMA_LOVESEATS, CINEMA_STEP_HEIGHT, CINEMA_STEPS } from '#rules/rooms/cinema.ts';
import { mirrorList, SIDES } from '#scene/pieces.ts';
import type { Halo } from '../kit/halos.ts';
import { createPartBuilder, FACING_FRONT, LYING_ACROSS, type Part } from '../kit/parts.ts';
import type { RoomKit } from '../kit/roomKit.ts';
import { addSheet, FACING_UP } from '../kit/sheets.ts';
import { DARK, GOLD } from './hall.ts';

const { PI } = Math;
const TOP_LEVEL = CINEMA_STEPS * CINEMA_STEP_HEIGHT;
const VELVET = '#b51a20';
const LAMP = { x: 8.7, z: 11.8 };
const STANCHIONS = [-1.6, 0, 1.6];
const ROPES_Z = 6.4;

function layRug(kit: RoomKit): void {
  const map = kit.canvasTexture(256, paint => {
    paint.fillStyle = '#c8962f';
    paint.fillRect(0, 0, 256, 256);
    paint.fillStyle = '#8e1218';
    // The canvas is square but the rug is 4.4 by 5.6, so the insets differ: 14 / 256 * 4.4 and 11
    // / 256 * 5.6 both give a border of about 0.24.
    paint.fillRect(14, 11, 228, 234);
    paint.fillStyle = '#a51a20';
    for (let x = 22; x < 236; x += 20) paint.fillRect(x, 11, 9, 234);
  });
  map.anisotropy = 4;
  const { x, z } = CINEMA_LOVESEATS;
  const material = kit.surface({ map, roughness: 1 }, 0.6);
  addSheet(kit, { size: [4.4, 5.6], material, at: [x, TOP_LEVEL + 0.02, z], turn: FACING_UP });
}

/**
 * Describes one loveseat around its own origin, with the floor at y = 0. The backrest is at
 * negative z, so the seat faces positive z.
 */
const LOVESEAT: readonly Part[] = [
  ['box', [2.4, 0.28, 0.9], [0, 0.22, 0], VELVET, { corner: 0.12, soft: true }],
  ['box', [2.4, 0.7, 0.26], [0, 0.72, -0.36], VELVET, { corner: 0.12, soft: true }],
  ...mirrorList((side): Part[] => [
    ['box', [1, 0.18, 0.78], [side * 0.51, 0.41, 0.02], VELVET, { corner: 0.08, soft: true }],
    ['box', [0.24, 0.5, 0.9], [side * 1.16, 0.46, 0], VELVET, { corner: 0.11, soft: true }],
    [
      'box',
      [0.4, 0.38, 0.16],
      [side * 0.78, 0.69, -0.14],
      GOLD,
      { corner: 0.07, soft: true, turn: [-0.2, 0, side * 0.12] },
    ],
    ...SIDES.map((end): Part => ['cylinder', [0.04, 0.03, 0.12], [side * 1, 0.06, end * 0.34], DARK]),
  ]),
];

/** Adds two loveseats that face each other, for people who don't want to watch the film. */
function furnishCorner(kit: RoomKit): Halo {
  const add = createPartBuilder(kit);
  const { x, z, distance } = CINEMA_LOVESEATS;
  for (const side of SIDES) {
    // The loveseat is slightly behind the person, so that people sit at its front and their feet reach the floor.
    add(kit.group(x, z + side * (distance + 0.2), side > 0 ? PI : 0, TOP_LEVEL), LOVESEAT);
    // Covers only the back of the loveseat. The seat's front edge is at distance - 0.25, but the
    // collider begins at distance + 0.25, so people can still reach the seat.
    kit.collider([2.6, 1, 0.5], [x, 0.5, z + side * (distance + 0.5)]);
  }
  // The pieces of popcorn are placed 2.4 radians apart on a circle around the tub's centre. Their
  // heights repeat every three pieces, 0.75, 0.77 and 0.79, just above the tub's rim at 0.74.
  add(kit.group(x, z, 0, TOP_LEVEL), [
    ['cylinder', [0.6, 0.57, 0.06], [0, 0.47, 0], '#6b3a24'],
    ['cylinder', [0.06, 0.2, 0.46], [0, 0.23, 0], GOLD],
    // Leftover popcorn.
    ['cylinder', [0.13, 0.095, 0.24], [-0.16, 0.62, 0.1], '#f4eee6'],
    ...Array.from(
      { length: 9 },
      (_, piece): Part => [
        'ellipsoid',
        [0.045, 0.04, 0.045],
        [-0.16 + 0.07 * Math.sin(2.4 * piece), 0.75 + 0.02 * (piece % 3), 0.1 + 0.07 * Math.cos(2.4 * piece)],
        '#ffe9b0',
      ],
    ),
  ]);
  kit.collider([1.1, 1, 1.1], [x, 0.5, z]);

  add(kit.group(LAMP.x, LAMP.z, 0, TOP_LEVEL), [
    ['cylinder', [0.16, 0.2, 0.04], [0, 0.02, 0], GOLD],
    ['cylinder', [0.022, 0.022, 1.5], [0, 0.77, 0], GOLD],
    ['cylinder', [0.2, 0.3, 0.34], [0, 1.6, 0], '#ffd8a0', { glow: true }],
  ]);
  kit.collider([0.5, 1, 0.5], [LAMP.x, 0.5, LAMP.z]);
  // The centre of the lampshade in room coordinates, shared by the light and the halo so that both
  // move with the lamp.
  const at = [LAMP.x, TOP_LEVEL + 1.6, LAMP.z] as const;
  kit.light(at, '#ffd09a', 4, 6, 1.6);
  return { at, size: 3.4, color: '#ffb060', strength: 0.5 };
}

function hangRopes(kit: RoomKit): void {
  const add = createPartBuilder(kit);
  for (const x of STANCHIONS)
    add(kit.group(x, ROPES_Z, 0, TOP_LEVEL), [
      ['cylinder', [0.16, 0.18, 0.04], [0, 0.02, 0], GOLD],
      ['cylinder', [0.032, 0.032, 0.95], [0, 0.5, 0], GOLD],
      ['ellipsoid', [0.06, 0.06, 0.06], [0, 1, 0], GOLD],
    ]);
  // Leaving out the first post shifts the indices, so STANCHIONS[at] is the post before this one.
  // The ropes run from 0 to -1.6 and from 1.6 to 0.
  for (const [at, from] of STANCHIONS.slice(1).entries()) {
    const to = STANCHIONS[at] ?? 0;
    // The product t * (1 - t) is 0 at both posts and 0.25 halfway, so a rope hangs from 0.9 down
    // to 0.9 - 0.275 = 0.625 above the floor.
    const sag = Array.from({ length: 9 }, (_, step) => {
      const t = step / 8;
      return new Vector3(from + (to - from) * t, TOP_LEVEL + 0.9 - 1.1 * t * (1 - t), ROPES_Z);
    });
    const rope = new TubeGeometry(new CatmullRomCurve3(sag), 20, 0.028, 8);
    kit.mesh(kit.track(rope), kit.material('#c01822', true), [0, 0, 0]);
  }
  // One collider spans all the posts and also closes the gaps below the ropes.
  kit.collider([3.4, 1, 0.25], [0, 0.5, ROPES_Z]);
}

function buildDoors(kit: RoomKit): void {
  const add = createPartBuilder(kit);
  add(kit.group(-2.6, CINEMA_HALL.halfDepth, PI, TOP_LEVEL), [
    ['box', [2.3, 2.75, 0.12], [0, 1.37, 0], '#2a0d0f', { corner: 0.03 }],
    ...mirrorList((side): Part[] => [
      ['box', [0.98, 2.45, 0.08], [side * 0.5, 1.23, 0.05], '#7a1a20', { corner: 0.03 }],
      ['cylinder', [0.2, 0.2, 0.04], [side * 0.5, 1.75, 0.085], GOLD, { turn: FACING_FRONT }],
      [
        'cylinder',
        [0.16, 0.16, 0.05],
        [side * 0.5, 1.75, 0.09],
        '#ffcf94',
        { turn: FACING_FRONT, glow: true },
      ],
      ['cylinder', [0.025, 0.025, 0.7], [side * 0.5, 1.08, 0.14], GOLD, { turn: LYING_ACROSS }],
      ['box', [0.8, 0.2, 0.02], [side * 0.5, 0.18, 0.1], GOLD, { corner: 0.008 }],
    ]),
    ['box', [0.7, 0.24, 0.08], [0, 2.98, 0.06], '#123a26', { corner: 0.03 }],
    ['box', [0.6, 0.15, 0.03], [0, 2.98, 0.1], '#3fe08a', { corner: 0.01, glow: true }],
  ]);
}

function buildCounter(kit: RoomKit): void {
  const add = createPartBuilder(kit);
  const stripes = kit.canvasTexture(32, paint => {
    for (const [x, color] of [
      [0, '#c3161e'],
      [16, '#f4eee6'],
    ] as const) {
      paint.fillStyle = color;
      paint.fillRect(x, 0, 16, 32);
    }
  });
  stripes.wrapS = RepeatWrapping;
  // Repeats the red and white pair three times on each side of the box. On the front, which is 3.6
  // wide, a stripe is 0.6 wide.
  stripes.repeat.set(3, 1);
  const painted = kit.surface({ map: stripes, roughness: 0.8 });
  // The quarter turn points the counter's front at positive x and lays its length along z. The
  // collider at the end of this function is not turned, so its length of 3.8 is given as the z
  // size.
  const counter = kit.group(-9, 9.2, PI / 2, TOP_LEVEL);
  add(counter, [
    ['shape', new BoxGeometry(3.6, 1, 0.8, 8, 3, 2), [0, 0.5, 0], painted],
    ['box', [3.8, 0.08, 0.95], [0, 1.04, 0], '#f6ead4', { corner: 0.03 }],
    ...mirrorList((side): Part[] => [
      ['cylinder', [0.09, 0.07, 0.24], [1 + side * 0.13, 1.2, 0.05 * side], '#c3161e'],
      ['cylinder', [0.095, 0.095, 0.02], [1 + side * 0.13, 1.33, 0.05 * side], '#f4eee6'],
      [
        'cylinder',
        [0.008, 0.008, 0.16],
        [1.02 + side * 0.13, 1.4, 0.05 * side],
        '#f4eee6',
        { turn: [0, 0, -0.2] },
      ],
    ]),
  ]);
  for (let tub = 0; tub < 3; tub++) {
    const x = -1.1 + 0.5 * tub;
    kit.cylinder(0.15, 0.11, 0.3, [x, 1.23, 0], tub % 2 ? '#c3161e' : '#f4eee6', counter);
    for (let piece = 0; piece < 5; piece++) {
      // Takes three random numbers for each piece, 45 in all. A different count would shift the
      // kit's sequence for what is built later, such as the dust.
      const [dx, dy, dz] = [kit.random(), kit.random(), kit.random()];
      const at = [x + 0.2 * (dx - 0.5), 1.38 + 0.05 * dy, 0.2 * (dz - 0.5)] as const;
      kit.ellipsoid(at, [0.055, 0.05, 0.055], '#ffe9b0', counter);
    }
  }
  kit.collider([1, 1.2, 3.8], [-9, 0.6, 9.2]);
}

function parkCart(kit: RoomKit): Halo {
  const [x, z] = [-7.6, 7];
  // The cart adds no light to the room. Only this emissive case and the halo around it look
  // bright.
  const warm = kit.surface({ color: '#ffd27a', emissive: '#ff8a2c', emissiveIntensity: 0.3 });
  createPartBuilder(kit)(kit.group(x, z, 0, TOP_LEVEL), [
    ['box', [0.7, 0.7, 0.9], [0, 0.55, 0], '#c3161e', { corner: 0.06 }],
    ['box', [0.66, 0.6, 0.86], [0, 1.2, 0], warm, { corner: 0.02 }],
    ...mirrorList(side =>
      SIDES.map(
        (end): Part => ['box', [0.04, 0.64, 0.04], [side * 0.34, 1.2, end * 0.44], GOLD, { corner: 0.01 }],
      ),
    ),
    ['box', [0.8, 0.14, 1], [0, 1.56, 0], '#c3161e', { corner: 0.05 }],
    ['box', [0.5, 0.1, 0.6], [0, 1.68, 0], '#f4eee6', { corner: 0.04 }],
    ...mirrorList((side): Part[] => [
      ['ring', [0.26, 0.03], [side * 0.4, 0.28, 0.2], GOLD, { turn: [0, PI / 2, 0] }],
      ['cylinder', [0.04, 0.04, 0.06], [side * 0.4, 0.28, 0.2], GOLD, { turn: LYING_ACROSS }],
    ]),
  ]);
  kit.collider([0.8, 1, 1.1], [x, 0.5, z]);
  return { at: [x, TOP_LEVEL + 1.25, z], size: 2.2, color: '#ffb45e', strength: 0.45 };
}

/** Furnishes the top level behind the last row. Returns the halos of its lights. */
export function furnishFoyer(kit: RoomKit): Halo[] {
  layRug(kit);
  const lamp = furnishCorner(kit);
  hangRopes(kit);
  buildDoors(kit);
  buildCounter(kit);
  // The sign's halo repeats the x and the height used in buildDoors, so they have to change
  // together.
  return [
    lamp,
    parkCart(kit),
    { at: [-2.6, TOP_LEVEL + 2.98, 13.8], size: 1.8, color: '#3fe08a', strength: 0.3 },
  ];
}
