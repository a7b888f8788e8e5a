/*
 * Builds a hood by growing the head's solid and carving an opening for the face out of it, sized
 * in head radii.
 */
import { ball, carve, grow, type Solid } from '../shapes/solids.ts';
import type { Head } from './skull.ts';

type HoodShape = {
  readonly thick: number;
  readonly wide: number;
  readonly tall: number;
  readonly low: number;
};
/** A hood with a round opening for the face. */
export const hood = (head: Head, { thick, wide, tall, low }: HoodShape): Solid => {
  const { R, y, z } = head;
  // The carving ball reaches back to 1.05 - 0.85 = 0.2 R in front of the head's middle, so the
  // back stays closed.
  return carve(
    0.13 * R,
    grow(thick * R, head.solid),
    ball(0, y + low * R, z + R * 1.05, wide * R, tall * R, R * 0.85),
  );
};
