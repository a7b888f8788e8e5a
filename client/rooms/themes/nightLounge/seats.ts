/*
 * Furnishes the night lounge with places to sit: fixed sofas from a list, then single-seat sofas
 * and poufs at the positions in the room rules. Both kinds of sofa go through one builder, which
 * shapes the parts in the sofa's own coordinates, with the front towards +z, and then adds the
 * collider and shadow in room coordinates. A seat's index alone decides which piece it gets, so
 * reordering the seats in the rules changes the furniture.
 */
import { getPointBeside } from '#rules/rooms/floor.ts';
import {
  NIGHT_LOUNGE_PLATFORM_HEIGHT,
  NIGHT_LOUNGE_SEATS,
  nightLoungeSeatHeading,
} from '#rules/rooms/nightLounge.ts';
import { SIDES } from '#scene/pieces.ts';
import type { RoomKit } from '../kit/roomKit.ts';

type Sofa = readonly [x: number, z: number, heading: number, color: string, seats: number, pitch: number];

const { PI } = Math;
/**
 * Distance from a person to the middle of the seat, in metres. People sit at its front, so that their feet reach the floor.
 */
const BEHIND_SEAT = 0.25;
/** How far the furniture is lowered, in metres, because people sit on top of the cushions. */
const SUNK = 0.09;
const SOFAS: readonly Sofa[] = [
  [-0.7, -3, 0, '#9270c5', 2, 1.3],
  [-0.7, 3, PI, '#8e6abd', 2, 1.3],
  [-4, 0, PI / 2, '#9270c5', 2, 1.3],
  [2.6, 0, -PI / 2, '#8762b8', 2, 1.3],
  [0, -7, PI, '#a83d79', 3, 0.95],
];
const POUFS = ['#8c69c2', '#d2a14c', '#34a0af', '#bd645d', '#8e72c4'];

function placeNightSofa(kit: RoomKit, [seatX, seatZ, heading, color, seats, pitch]: Sofa): void {
  // Three seats at a pitch of 0.95 give a width of 3.2. The extra 0.35 makes room for the arms.
  const width = seats * pitch + 0.35;
  const { x, z } = getPointBeside({ x: seatX, z: seatZ }, heading, -BEHIND_SEAT);
  const sofa = kit.group(x, z, heading, -SUNK);
  kit.ellipsoid([0, 0.42, 0.02], [width / 2, 0.27, 0.66], color, sofa, true);
  kit.ellipsoid([0, 0.88, -0.44], [width / 2 - 0.04, 0.4, 0.25], color, sofa, true);
  for (let seat = 0; seat < seats; seat++) {
    // Centres the row of cushions on the sofa: three seats at a pitch of 0.95 lie at -0.95, 0 and
    // 0.95, and a single seat lies at 0.
    const at = (seat - (seats - 1) / 2) * pitch;
    kit.box([pitch - 0.035, 0.23, 0.95], [at, 0.57, 0.08], color, 0.11, sofa, true);
    kit.box([pitch - 0.055, 0.6, 0.35], [at, 0.99, -0.32], color, 0.17, sofa, true).rotation.x = -0.12;
    kit.ellipsoid([at, 1, -0.16], [0.032, 0.032, 0.012], color, sofa, true);
  }
  for (const side of SIDES) {
    const arm = kit.ellipsoid([side * (width / 2 - 0.065), 0.72, 0.03], [0.2, 0.29, 0.6], color, sofa, true);
    arm.rotation.z = -side * 0.1;
    for (const end of SIDES) {
      const leg = side * (width / 2 - 0.28);
      kit.cylinder(0.055, 0.085, 0.32, [leg, 0.18, end * 0.4], '#71432e', sofa).rotation.z = -0.07 * leg;
    }
  }
  // Only the backrest gets a collider, at the same 0.44 behind the middle as its ellipsoid. It
  // isn't part of the group, so it needs the heading again.
  const back = getPointBeside({ x, z }, heading, -0.44);
  kit.collider([width, 0.9, 0.25], [back.x, 0.75, back.z], heading);
  kit.contactShadow(x, z, width + 0.5, 1.9, heading);
}

export function placeNightSeats(kit: RoomKit): void {
  for (const sofa of SOFAS) placeNightSofa(kit, sofa);
  NIGHT_LOUNGE_SEATS.forEach(([x, z], seat) => {
    // Seats 8 to 11 are yellow and 12 to 15 are teal. Seats 0 to 7 get nothing in this loop.
    if (seat >= 8 && seat < 16)
      placeNightSofa(kit, [x, z, nightLoungeSeatHeading(seat), seat < 12 ? '#d0a646' : '#43a5ae', 1, 0.94]);
    // Seats 16 to 20 get a pouf. Any other index falls outside the array and gives undefined,
    // which ends the step.
    const pouf = POUFS[seat - 16];
    if (!pouf) return;
    kit.ellipsoid([x + 0.2, 0.46, z], [0.52, 0.2, 0.8], pouf, undefined, true);
    kit.ellipsoid([x + 0.2, 0.58, z], [0.4, 0.1, 0.6], pouf, undefined, true);
    kit.contactShadow(x + 0.2, z, 1.3, 1.9).position.y += NIGHT_LOUNGE_PLATFORM_HEIGHT;
  });
}
