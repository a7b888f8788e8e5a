/*
 * Places the seating of a room: it looks up where a seat is and which way it faces, and builds
 * sofas and stools. Their parts are set in a group's own coordinates, with the front towards
 * positive z, while colliders and contact shadows get room coordinates.
 */
import { type FloorPoint, getPointBeside } from '#rules/rooms/floor.ts';
import { GAME_ROOM_SEATS, gameRoomSeatHeading } from '#rules/rooms/gameRoom.ts';
import { mirrorList, SIDES } from '#scene/pieces.ts';
import { addLegs } from '../kit/furnishings/legs.ts';
import { createPartBuilder, FACING_FRONT, type Part } from '../kit/parts.ts';
import type { RoomKit } from '../kit/roomKit.ts';

type SofaSpot = FloorPoint & {
  readonly heading: number;
  readonly color: string;
  readonly seats: number;
  /** The height of the floor below the sofa, in metres. */
  readonly y?: number;
};

const PITCH = 0.82;
/**
 * Distance from a person to the middle of the seat, in metres. People sit at its front, so that their feet reach the floor.
 */
const BEHIND_SEAT = 0.2;

export function getSeatSpot(seat: number): FloorPoint & { readonly heading: number } {
  // A seat that isn't in the list falls back to the origin, but its heading is still looked up.
  const [x, z] = GAME_ROOM_SEATS[seat] ?? [0, 0];
  return { x, z, heading: gameRoomSeatHeading(seat) };
}

export function placeGameRoomSofa(kit: RoomKit, { heading, color, seats, y = 0, ...seat }: SofaSpot): void {
  // The spot passed in is where people sit, so the middle of the sofa moves 0.2 m back from it.
  const { x, z } = getPointBeside(seat, heading, -BEHIND_SEAT);
  // The extra 0.5 m makes room for the armrests: three seats give 3 * 0.82 + 0.5 = 2.96 m.
  const width = seats * PITCH + 0.5;
  const soft = (corner: number, tilt = 0) => ({ corner, soft: true, turn: [tilt, 0, 0] }) as const;
  createPartBuilder(kit)(kit.group(x, z, heading, y), [
    ['box', [width, 0.32, 1.05], [0, 0.27, 0], color, soft(0.14)],
    ['box', [width, 0.78, 0.26], [0, 0.72, -0.42], color, soft(0.13)],
    ...Array.from({ length: seats }, (_, seat): Part[] => {
      // Centres the cushions around 0: three seats give -0.82, 0 and 0.82.
      const at = (seat - (seats - 1) / 2) * PITCH;
      return [
        ['box', [0.79, 0.2, 0.82], [at, 0.5, 0.1], color, soft(0.1)],
        ['box', [0.77, 0.58, 0.28], [at, 0.86, -0.3], color, soft(0.13, -0.12)],
      ];
    }).flat(),
    ...mirrorList((side): Part[] => [
      ['box', [0.26, 0.58, 1.02], [side * (width / 2 - 0.13), 0.55, 0.01], color, soft(0.13)],
      ...SIDES.map(
        (end): Part => [
          'cylinder',
          [0.04, 0.05, 0.12],
          [side * (width / 2 - 0.16), 0.06, end * 0.38],
          '#6b3d22',
        ],
      ),
    ]),
  ]);
  const behind = getPointBeside({ x, z }, heading, -0.42);
  // Covers only the backrest, which has the same offset of -0.42. The position is in room
  // coordinates, so the floor height must be added.
  kit.collider([width, 0.9, 0.3], [behind.x, y + 0.75, behind.z], heading);
  // Adds to the shadow's own height instead of replacing it, so that it keeps its small offset on
  // a raised floor.
  kit.contactShadow(x, z, width + 0.4, 1.6, heading).position.y += y;
}

export function placeStool(kit: RoomKit, { x, z }: FloorPoint): void {
  const stool = kit.group(x, z, 0);
  kit.cylinder(0.25, 0.23, 0.08, [0, 0.5, 0], '#e3ab6c', stool);
  addLegs(kit, stool, {
    count: 4,
    leg: [0.028, 0.034, 0.5],
    distance: 0.16,
    height: 0.24,
    spread: 0.16,
    start: Math.PI / 4,
    color: '#c98a52',
  });
  createPartBuilder(kit)(stool, [['ring', [0.17, 0.015], [0, 0.22, 0], '#c98a52', { turn: FACING_FRONT }]]);
  kit.contactShadow(x, z, 0.75, 0.75);
}
