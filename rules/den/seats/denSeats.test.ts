/*
 * Tests how furniture becomes numbered seats, and what is built on them: game tables, pet surfaces
 * and the spots where people enter. The expected numbers depend on the order of the pieces in each
 * list.
 */
import { expect, test } from 'vitest';
import type { DenItem } from '#contract/places/denLayout.ts';
import { DEN_PRESETS, defaultDen } from '../presets.ts';
import { denEntrySpots } from './denEntrySpots.ts';
import { denSeatLayout } from './denSeatLayout.ts';
import { denGameTables, denSeats } from './denSeats.ts';

const piece = (type: DenItem['type'], x: number, z: number, rot: DenItem['rot'] = 0): DenItem => ({
  type,
  x,
  z,
  rot,
});

test('seats are numbered in the order of the furniture', () => {
  // The coffee table has no seats, so the sofa gets 0 and 1, and the game table 2 to 5.
  const den = { items: [piece('coffeeTable', 0, 0), piece('sofa', 0, 1.2, 2), piece('gameTable', 2, 0)] };
  const seats = denSeats(den);
  expect(seats.map(({ x, z }) => [x, z])).toEqual([
    [0.5, 1.15],
    [-0.5, 1.15],
    [2, -1.2],
    [2, 1.2],
    [0.8, 0],
    [3.2, 0],
  ]);
  // In half turns: the sofa's `rot` of 2 gives 1, while the unturned game table shows only the
  // headings of its chairs.
  expect(seats.map(seat => seat.heading / Math.PI)).toEqual([1, 1, 0, 1, 0.5, -0.5]);
  expect(denGameTables(den)).toMatchObject([{ centre: { x: 2, z: 0 }, armchairs: [2, 3, 4, 5], stools: [] }]);
});

test('people can enter a den with furniture from a newer version, and sit on the rest', () => {
  const hologram = piece('hologram' as DenItem['type'], 0, 0);
  const den = { ...defaultDen(), items: [hologram, piece('armchair', 0, 3)] };
  expect(denEntrySpots(den)).not.toEqual([]);
  expect(denSeatLayout(den).seats).toHaveLength(1);
});

test('people lie on a bed, with a pet beside them', () => {
  const layout = denSeatLayout({
    items: [piece('armchair', 3, 3), piece('bed', 0, 0, 1), piece('gameTable', 3, -3)],
  });
  // Seat 0 is the armchair, 1 and 2 are the bed, and 3 is the first chair at the game table.
  expect([0, 1, 2, 3].map(seat => layout.lying?.(seat))).toEqual([false, true, true, false]);
  expect(layout.height(1)).toBe(0.7);
  const surface = layout.petSurface?.(2);
  // `toBe` checks for the same object: both places on the bed share one surface.
  expect(surface).toBe(layout.petSurface?.(1));
  // The quarter turn moves the spots, but width and depth stay those of the unturned bed.
  expect(surface).toMatchObject({
    width: 2,
    depth: 2.2,
    spots: [{ seat: 1, x: -0.1, z: 0.45 }, { seat: 2 }],
  });
  // The chair is 1.2 m from the middle of its table: -3 - 1.2 = -4.2.
  expect(layout.petSurface?.(3)).toMatchObject({ x: 3, z: -4.2, width: 0.55, spots: [] });
  // The three pieces have seven seats, so 6 is the last number.
  expect(layout.petSurface?.(7)).toBeUndefined();
});

test('a den without seats still has its bounds', () => {
  // Half of 24 m, less 0.4 m.
  expect(denSeatLayout({ items: [], size: 24 })).toMatchObject({ seats: [], bounds: { x: 11.6, z: 11.6 } });
});

test.each(Object.entries(DEN_PRESETS))('%s has room for visitors to arrive', (_, { data }) => {
  expect(denEntrySpots(data).length).toBeGreaterThanOrEqual(12);
});

test('people do not arrive in a wall or on a table', () => {
  const table = piece('diningTable', 0, 0);
  const spots = denEntrySpots({ ...defaultDen(), items: [table], walls: [{ x1: -2, z1: 2, x2: 2, z2: 2 }] });
  // Spots are whole metres, so exact comparison works. This picks those on the wall and along the
  // middle of the table.
  const taken = spots.filter(({ x, z }) => Math.abs(x) <= 2 && (z === 2 || (z === 0 && Math.abs(x) <= 1)));
  expect(taken).toEqual([]);
});
