/*
 * Builds a red chair with gold armrests at each of the first 48 cinema seats. The shared seat
 * rules give the position, heading and floor height, and the parts are placed relative to a group
 * for each chair.
 */
import { CINEMA_SEATS, cinemaFloorHeight, cinemaSeatHeading } from '#rules/rooms/cinema.ts';
import { SIDES } from '#scene/pieces.ts';
import type { RoomKit } from '../kit/roomKit.ts';
import { DARK, GOLD } from './hall.ts';

const RED = '#9e1219';
const STALLS = 48;

export function placeStalls(kit: RoomKit): void {
  // The slice starts at 0, so the index here is still the seat's index in CINEMA_SEATS, which
  // cinemaSeatHeading gets.
  for (const [seat, [x, z]] of CINEMA_SEATS.slice(0, STALLS).entries()) {
    const chair = kit.group(x, z, cinemaSeatHeading(seat), cinemaFloorHeight(x, z));
    kit.box([0.92, 0.14, 0.58], [0, 0.42, 0], RED, 0.05, chair, true);
    // The negative turn leans the top of the backrest away from the sitter, who faces +z.
    kit.box([0.94, 0.86, 0.16], [0, 0.92, -0.28], RED, 0.07, chair, true).rotation.x = -0.12;
    kit.box([0.7, 0.34, 0.46], [0, 0.17, -0.04], DARK, 0, chair);
    for (const side of SIDES) {
      kit.box([0.07, 0.62, 0.56], [side * 0.5, 0.31, -0.04], DARK, 0, chair);
      kit.box([0.1, 0.05, 0.5], [side * 0.5, 0.645, -0.02], GOLD, 0.022, chair);
    }
  }
}
