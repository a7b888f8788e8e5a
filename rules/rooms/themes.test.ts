/*
 * Pins the room layouts to known numbers and checks the geometry that seating and arrivals depend
 * on. Sample seats are read through their theme's layout, and entry spots are measured against
 * seats, each other and the walkable area. The last test relies on those distances when it
 * searches for a free spot.
 */
import { expect, test } from 'vitest';
import { CAMPFIRE_TABLES, campfireGroundHeight } from './campfire.ts';
import { cinemaFloorHeight } from './cinema.ts';
import { findFreeEntrySpot } from './entrySpots.ts';
import { GAME_ROOM_TABLES } from './gameRoom.ts';
import { LOUNGE_SEAT_RING } from './lounge.ts';
import { tableIndexForSeat } from './roomTable.ts';
import { standUpSpots } from './seatLayout.ts';
import { ENTRY_SPOTS, ROOM_LAYOUTS } from './themes.ts';

// Columns after the theme: number of seats, seat, place, heading, height. Seat 8 of the night
// lounge looks from (-7.3, 4.7) to the side table at (-5.6, 5.9), so its heading is atan2(1.7,
// 1.2) ≈ 0.956.
test.each([
  ['NightLounge', 24, 8, [-7.3, 4.7], 0.956, 0.55],
  ['NightLounge', 24, 18, [8.4, 0], -Math.PI / 2, 0.65],
  ['GameRoom', 27, 4, [0, -2.85], Math.PI, 0.85],
  ['GameRoom', 27, 17, [3.8, 5.8], (3 * Math.PI) / 4, 0.55],
  ['GameRoom', 27, 25, [-10.6, -6.2], 2.18, 0.42],
  ['Campfire', 41, 0, [3.71, 2.78], -2.214, 0.55],
  ['Campfire', 41, 20, [-15.3, -10.5], 0, 0.52],
  ['Campfire', 41, 23, [13.5, -11.45], 0, 0.67],
  ['Campfire', 41, 35, [-1.35, -24.35], 0.823, 1.98],
  ['Campfire', 41, 40, [0.55, -20.4], Math.PI, 2.15],
  ['Cinema', 52, 0, [-3.23, -3.14], 2.963, 1.4],
  ['Cinema', 52, 12, [-4.48, -7.16], 2.828, 0.8],
  ['Cinema', 52, 47, [4.52, 2.11], -2.949, 2.3],
  ['Cinema', 52, 51, [6.1, 10.6], Math.PI, 2.58],
] as const)(
  '%s has %i seats, and seat %i is still in the same place',
  (theme, count, seat, place, heading, height) => {
    const layout = ROOM_LAYOUTS[theme];
    expect(layout?.seats).toHaveLength(count);
    expect(layout?.seats[seat]).toEqual(place);
    expect(layout?.heading(seat)).toBeCloseTo(heading, 2);
    expect(layout?.height(seat)).toBeCloseTo(height, 3);
  },
);

test('the ground rises in the cinema and on the hill', () => {
  expect([13.49, 13.5, 24.4, 30].map(radius => cinemaFloorHeight(0, -21 + radius))).toEqual([
    0, 0.3, 2.1, 2.1,
  ]);
  expect([0, 6.75, 9].map(distance => campfireGroundHeight(distance, -23))).toEqual([1.6, 0.8, 0]);
  expect(campfireGroundHeight(14.2, -12)).toBe(0.2);
});

test('a seat belongs to one table or none', () => {
  // Seats 6 to 11 belong to the first table and 12 to 17 to the second, so 11 and 12 test the
  // border.
  expect([11, 12, 18, null].map(seat => tableIndexForSeat(GAME_ROOM_TABLES, seat))).toEqual([
    0,
    1,
    null,
    null,
  ]);
  expect(tableIndexForSeat(CAMPFIRE_TABLES, 16)).toBe(0);
});

test('someone without a free exit still finds a spot around the seat', () => {
  const spots = standUpSpots([], 2, 1, 0);
  // Five distances times twelve turns. The first point is 1.05 m straight ahead, and heading 0
  // faces +z.
  expect(spots).toHaveLength(60);
  expect(spots[0]).toEqual({ x: 2, z: 2.05 });
});

test.each(Object.entries(ENTRY_SPOTS))('%s has enough free spots for people who arrive', (theme, spots) => {
  const layout = Object.entries(ROOM_LAYOUTS).find(([name]) => name === theme)?.[1];
  // Rooms are for twelve people.
  expect(spots.length).toBeGreaterThanOrEqual(12);
  const taken = (layout?.seats ?? LOUNGE_SEAT_RING).map(([x, z]) => ({ x, z, clearance: 0.85 }));
  spots.forEach((spot, index) => {
    // Earlier spots are enough, because distance is symmetric. A gap above 1 m also exceeds the
    // 0.8 m that a free spot needs, so one arrival doesn't block the next spot.
    const others = spots.slice(0, index).map(other => ({ ...other, clearance: 1 }));
    for (const { x, z, clearance } of [...taken, ...others])
      expect(Math.hypot(spot.x - x, spot.z - z)).toBeGreaterThan(clearance);
    if (layout) {
      expect(Math.abs(spot.x)).toBeLessThan(layout.bounds.x);
      expect(Math.abs(spot.z)).toBeLessThan(layout.bounds.z);
    }
  });
});

test('newcomers get a spot of their own as long as one is free', () => {
  const spots = ENTRY_SPOTS.Campfire;
  const people = spots.slice(0, 5);
  expect(findFreeEntrySpot(spots, people)).toBe(spots[5]);
  // Even with every spot taken, the result must be an object from the list, since toContain
  // compares by identity.
  expect(spots).toContain(findFreeEntrySpot(spots, spots));
});
