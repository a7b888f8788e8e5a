/*
 * Places the TV corner, the game tables, the quiet corner, the desk and the game shelf. Seats are
 * addressed by their number in the rules of the room: getSeatSpot turns a number into a place, and
 * sofas, stools and the chair are put there, so furniture and seat numbers must stay in step. Most
 * solid pieces add a collider beside their visible parts. Cards and shelf contents use the random
 * sequence of the kit, so adding or reordering draws changes what is built afterwards.
 */
import {
  GAME_ROOM_SEATS,
  GAME_ROOM_STAGE,
  GAME_ROOM_TABLE_CENTRES,
  GAME_ROOM_TABLE_SIZE,
} from '#rules/rooms/gameRoom.ts';
import { mirrorList, SIDES } from '#scene/pieces.ts';
import { addLegs, repeatAround } from '../kit/furnishings/legs.ts';
import { createPartBuilder, type Part } from '../kit/parts.ts';
import type { RoomKit } from '../kit/roomKit.ts';
import { getTableDecorName } from '../kit/tableDecor.ts';
import { getSeatSpot, placeGameRoomSofa, placeStool } from './seats.ts';

/**
 * The order matters: the chips on the game tables use the first three colours, and other users
 * pick by index with a wrap.
 */
export const TOY_COLORS = ['#e8524a', '#3d7bd6', '#f2c14e', '#7fbf6a', '#c9a1e8'] as const;
const { PI } = Math;

/** Adds two sofas in front of the TV. The second one is on a platform, so that people can see over the first. */
export function furnishTvCorner(kit: RoomKit): void {
  const { x, z, width, depth, height } = GAME_ROOM_STAGE;
  // Each sofa has three seats and is centred on its middle one: seat 1 for row 0, and seat 4 for
  // row 1. Only row 1 is raised by the height of the platform.
  for (const [row, color] of ['#5b8fd6', '#f1d98a'].entries())
    placeGameRoomSofa(kit, { ...getSeatSpot(3 * row + 1), color, seats: 3, y: row * height });
  kit.box([width, height, depth], [x, height / 2, z], '#dd9c64', 0.06);
  kit.box([width + 0.04, 0.04, depth + 0.04], [x, 0.29, z], '#e8b07a', 0.02);
  kit.collider([width, height, depth], [x, height / 2, z]);
  kit.contactShadow(x, z, 4.2, 2.3);

  // The top of the cabinet is at 0.28 + 0.25 = 0.53, and the two things on it are placed so that
  // their undersides are at that height.
  createPartBuilder(kit)(kit.group(0, -9.6, 0), [
    ['box', [5.2, 0.5, 0.55], [0, 0.28, 0], '#a0582c', { corner: 0.05 }],
    ...[-1.9, -0.65, 0.65, 1.9].map(
      (door): Part => ['box', [1.1, 0.36, 0.03], [door, 0.28, 0.285], '#5a2e16', { corner: 0.014 }],
    ),
    ['box', [0.44, 0.1, 0.3], [1, 0.58, 0.05], '#f0eee8', { corner: 0.03 }],
    ['box', [0.2, 0.05, 0.13], [1.6, 0.555, 0.1], '#3b3f47', { corner: 0.024, turn: [0, 0.4, 0] }],
  ]);
  kit.collider([5.2, 0.55, 0.6], [0, 0.28, -9.6]);
}

/** Adds the tables for games. Their decoration is hidden while a board is on them. */
export function placeGameTables(kit: RoomKit): void {
  const add = createPartBuilder(kit);
  const size = GAME_ROOM_TABLE_SIZE;
  for (const [table, { x, z }] of GAME_ROOM_TABLE_CENTRES.entries()) {
    // Puts the outer face of a leg 0.07 inside the edge of the table top, and 0.02 inside the
    // frame below it.
    const leg = size / 2 - 0.12;
    add(kit.group(x, z, 0), [
      ['box', [size, 0.1, size], [0, 0.8, 0], '#c98a52', { corner: 0.04 }],
      ['box', [size - 0.18, 0.02, size - 0.18], [0, 0.855, 0], '#2f6b45', { corner: 0.01 }],
      ['box', [size - 0.1, 0.12, size - 0.1], [0, 0.69, 0], '#a8683a', { corner: 0.03 }],
      ...mirrorList(side =>
        SIDES.map(
          (end): Part => [
            'box',
            [0.1, 0.74, 0.1],
            [side * leg, 0.37, end * leg],
            '#a8683a',
            { corner: 0.03 },
          ],
        ),
      ),
    ]);
    // The decoration has its own named group, so that it can be found and hidden without the
    // table. The room also recognises this group when it batches meshes, and leaves its contents
    // alone.
    const decor = kit.group(x, z, 0);
    decor.name = getTableDecorName(table);
    // The cards lie on the felt, whose surface is at 0.865. They are placed at x = -0.3, -0.1, 0.1
    // and 0.3, and each is turned by up to 0.4 radians either way. The chips are 0.02 thick and
    // stacked 0.022 apart, so their faces don't coincide.
    add(decor, [
      ...Array.from(
        { length: 4 },
        (_, card): Part => [
          'box',
          [0.16, 0.012, 0.23],
          [-0.3 + 0.2 * card, 0.872, card % 2 ? 0.15 : -0.1],
          card % 2 ? '#f4efe6' : '#e8524a',
          { corner: 0.004, turn: [0, (kit.random() - 0.5) * 0.8, 0] },
        ],
      ),
      ...TOY_COLORS.slice(0, 3).map(
        (color, chip): Part => ['cylinder', [0.05, 0.05, 0.02], [0.45, 0.875 + 0.022 * chip, -0.4], color],
      ),
    ]);
    kit.collider([size, 0.9, size], [x, 0.45, z]);
    kit.contactShadow(x, z, 2.4, 2.4);
    // Seats 0 to 5 belong to the TV corner, and each table takes the next six: table 0 has 6 to
    // 11, table 1 has 12 to 17. Within a table, the first four are armchairs and the last two are
    // stools.
    const first = 6 + 6 * table;
    const color = table === 0 ? '#7fbf6a' : '#f08a8a';
    for (const seat of [0, 1, 2, 3])
      placeGameRoomSofa(kit, { ...getSeatSpot(first + seat), color, seats: 1 });
    for (const seat of [4, 5]) placeStool(kit, getSeatSpot(first + seat));
  }
}

function furnishQuietCorner(kit: RoomKit): void {
  const table = kit.group(-8, 6.4, 0);
  kit.cylinder(0.6, 0.58, 0.06, [0, 0.5, 0], '#c9beb2', table);
  addLegs(kit, table, {
    count: 3,
    leg: [0.035, 0.045, 0.48],
    distance: 0.36,
    height: 0.24,
    spread: 0.12,
    color: '#8a5a36',
  });
  // These parts are added to the group of the table, so they are relative to its centre and move
  // with it.
  createPartBuilder(kit)(table, [
    ['cylinder', [0.17, 0.09, 0.09], [0.05, 0.575, 0], '#f4efe6'],
    ['ellipsoid', [0.06, 0.05, 0.06], [0.02, 0.63, 0.02], '#e8524a'],
    ['ellipsoid', [0.06, 0.05, 0.06], [0.1, 0.63, -0.03], '#f2c14e'],
  ]);
  kit.collider([1.2, 0.55, 1.2], [-8, 0.27, 6.4]);
  kit.contactShadow(-8, 6.4, 1.6, 1.6);
  const [, sofaZ] = GAME_ROOM_SEATS[21] ?? [0, 0];
  // One sofa serves two seats, so x is set to that of the table instead of the place of seat 21.
  // The overrides have to come after the spread, or the spot would replace them.
  placeGameRoomSofa(kit, { ...getSeatSpot(21), x: -8, z: sofaZ, color: '#ec7c7f', seats: 2 });
  placeGameRoomSofa(kit, { ...getSeatSpot(23), color: '#4fae8c', seats: 1 });
}

function placeDesk(kit: RoomKit): void {
  const add = createPartBuilder(kit);
  add(kit.group(-1.5, 9.5, PI), [
    ['box', [1.6, 0.06, 0.7], [0, 0.76, 0], '#e8b88a', { corner: 0.02 }],
    ...SIDES.map(
      (side): Part => ['box', [0.05, 0.74, 0.64], [side * 0.74, 0.37, 0], '#8f95a3', { corner: 0.015 }],
    ),
    ['box', [0.05, 0.26, 0.05], [0, 0.9, -0.2], '#3b3f47', { corner: 0.01 }],
    ['box', [0.72, 0.44, 0.04], [0, 1.15, -0.14], '#2a2d36', { corner: 0.015 }],
    ['box', [0.6, 0.36, 0.01], [0, 1.15, -0.118], '#8fd0ff', { glow: true }],
    ['box', [0.5, 0.03, 0.17], [0, 0.8, 0.16], '#8c7fd6', { corner: 0.012 }],
    ['ellipsoid', [0.04, 0.025, 0.06], [0.4, 0.8, 0.16], '#8c7fd6'],
  ]);
  kit.collider([1.6, 0.8, 0.7], [-1.5, 0.4, 9.5]);
  const chairSpot = getSeatSpot(24);
  const chair = kit.group(chairSpot.x, chairSpot.z, chairSpot.heading);
  add(chair, [
    ['box', [0.55, 0.12, 0.55], [0, 0.5, 0], '#4f7fd0', { corner: 0.055, soft: true }],
    ['box', [0.5, 0.6, 0.1], [0, 0.86, -0.25], '#4f7fd0', { corner: 0.045, soft: true, turn: [-0.1, 0, 0] }],
    ['cylinder', [0.035, 0.035, 0.36], [0, 0.28, 0], '#3b3f47'],
  ]);
  // Each foot is 0.3 long and centred 0.15 from the axis, so it reaches from the middle outwards.
  repeatAround(5, angle => {
    const foot = kit.box(
      [0.05, 0.05, 0.3],
      [0.15 * Math.sin(angle), 0.07, 0.15 * Math.cos(angle)],
      '#3b3f47',
      0.015,
      chair,
    );
    // Turns the long z axis of the foot to the direction in which it was moved. Without this, all
    // five feet would be parallel.
    foot.rotation.y = angle;
  });
  kit.contactShadow(-1.5, 8.5, 0.9, 0.9);
}

function fillGameShelf(kit: RoomKit): void {
  const shelf = kit.group(7.6, 9.6, PI);
  createPartBuilder(kit)(shelf, [
    ...SIDES.map(
      (side): Part => ['box', [0.05, 1.9, 0.42], [side * 0.55, 0.95, 0], '#f1b07f', { corner: 0.015 }],
    ),
    ['box', [1.1, 1.9, 0.03], [0, 0.95, -0.2], '#e8a370'],
    ...[0.05, 0.5, 0.95, 1.4, 1.88].map((y): Part => ['box', [1.1, 0.04, 0.42], [0, y, 0], '#f1b07f']),
  ]);
  // Only the lowest three compartments are filled.
  for (let row = 0; row < 3; row++)
    for (let slot = 0; slot < 6; slot++) {
      // Leaves about a quarter of the slots empty. An empty slot uses one random number and a
      // filled one uses two.
      if (kit.random() > 0.75) continue;
      const height = 0.26 + 0.12 * kit.random();
      const color = TOY_COLORS[(row + slot) % TOY_COLORS.length] ?? TOY_COLORS[0];
      // The upper surface of the board in a row is at 0.07 + 0.45 * row, and half the height is
      // added because a box is placed by its centre. Boxes are at most 0.38 high, and the gap
      // between boards is 0.41.
      kit.box(
        [0.07, height, 0.28],
        [-0.42 + 0.12 * slot, 0.07 + 0.45 * row + height / 2, 0],
        color,
        0.008,
        shelf,
      );
    }
  kit.collider([1.2, 1.9, 0.45], [7.6, 0.95, 9.6]);
}

export function furnishSouth(kit: RoomKit): void {
  furnishQuietCorner(kit);
  placeDesk(kit);
  fillGameShelf(kit);
}
