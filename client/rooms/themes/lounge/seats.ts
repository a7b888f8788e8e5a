import { getHeadingTo, getPointBeside } from '#rules/rooms/floor.ts';
import { LOUNGE_SEAT_RING } from '#rules/rooms/lounge.ts';
import { SIDES, type Triple } from '#scene/pieces.ts';
import type { RoomKit } from '../kit/roomKit.ts';

type Kind = {
  readonly width: number;
  readonly seat: Triple;
  readonly back: Triple;
  /** The centre of each seat, in metres from the middle of the sofa. */
  readonly places: readonly number[];
};
const ARMCHAIR: Kind = { width: 1.2, seat: [0.98, 0.2, 0.84], back: [1.02, 0.76, 0.23], places: [0] };
const SOFA: Kind = {
  width: 2.9,
  seat: [0.84, 0.2, 0.84],
  back: [0.86, 0.76, 0.23],
  places: [-0.86, 0, 0.86],
};
const LEANING = -0.12;
/**
 * Distance from a person to the middle of the seat, in metres. People sit at its front, so that their feet reach the floor.
 */
const BEHIND_SEAT = 0.12;
/** How far the furniture is lowered, in metres, because people sit on top of the cushions. */
const SUNK = 0.09;

function placeLoungeSeat(
  kit: RoomKit,
  kind: Kind,
  [seatX, seatZ]: readonly [number, number],
  heading: number,
  color: string,
) {
  const { width, seat, back, places } = kind;
  const { x, z } = getPointBeside({ x: seatX, z: seatZ }, heading, -BEHIND_SEAT);
  const piece = kit.group(x, z, heading, 0.025 - SUNK);
  const cloth = (size: Triple, at: Triple, paint = color) => kit.box(size, at, paint, 0.09, piece, true);
  kit.box([width, 0.22, 0.96], [0, 0.39, 0], '#75664f', 0.07, piece);
  for (const place of places) {
    cloth(seat, [place, 0.56, 0.06]);
    cloth(back, [place, 0.96, -0.4]).rotation.x = LEANING;
  }
  for (const side of SIDES) {
    cloth([0.18, 0.44, 0.98], [side * (width / 2 - 0.03), 0.7, 0]);
    for (const end of SIDES)
      kit.cylinder(0.045, 0.028, 0.27, [side * (width / 2 - 0.15), 0.16, end * 0.32], '#514b3d', piece);
  }
  if (kind !== SOFA) return;
  cloth([0.5, 0.47, 0.17], [-0.85, 0.91, -0.24], '#d4b28b').rotation.set(LEANING, 0, -0.16);
  cloth([0.46, 0.42, 0.17], [0.9, 0.88, -0.24], '#768879').rotation.set(LEANING, 0, 0.18);
}

/** Adds a ring of armchairs that face each other, and a sofa that faces the TV. */
export function placeLoungeSeats(kit: RoomKit): void {
  for (const [at, seat] of LOUNGE_SEAT_RING.slice(0, 12).entries()) {
    const [x, z] = seat;
    const color = at % 3 === 0 ? '#c5a17d' : '#7b9485';
    placeLoungeSeat(kit, ARMCHAIR, seat, getHeadingTo({ x, z }, { x: 0, z: 0 }), color);
  }
  placeLoungeSeat(kit, SOFA, [0, -8.5], Math.PI, '#adb09a');
  kit.collider([2.9, 1.4, 1], [0, 0.7, -8.5]);
}
