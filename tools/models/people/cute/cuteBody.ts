import { eachSide, type Joints } from '../../body/character.ts';
import { createSkeleton } from '../../body/skeleton.ts';
import { addHem } from '../../clothes/tops.ts';
import { clay } from '../../shapes/clay.ts';
import { attachTo, type Paint, type Piece } from '../../shapes/pieces.ts';
import { above, ball, intersect, type Row } from '../../shapes/solids.ts';

/** The skeleton of the small people, who have short limbs and a head half as tall as they are. */
export const shortBones = (more: Partial<Parameters<typeof createSkeleton>[0]> = {}) =>
  createSkeleton({
    hip: 0.26,
    hipX: 0.085,
    footX: 0.1,
    ankle: 0.05,
    shoulder: 0.6,
    shoulderX: 0.165,
    arm: [0.105, 0.095],
    neck: 0.67,
    head: 0.69,
    ...more,
  });
/** Adds a joint for a tail, which runs through points [x, y, z, radius]. */
export const withTail = (joints: Joints, path: readonly Row[], bone = 'tail'): Joints => ({
  ...joints,
  [bone]: path[0]?.slice(0, 3) ?? [],
  [`${bone}End`]: [0, 1, 2].map(axis => path.reduce((sum, at) => sum + (at[axis] ?? 0), 0) / path.length),
});
export const shortTorso = (hem: number, w: number) =>
  addHem([
    [hem, w - 0.03, w * 0.72],
    [hem + 0.03, w, w * 0.86],
    [hem + 0.13, w, w * 0.86],
    [0.48, w * 0.88, w * 0.78],
    [0.59, w * 0.7, w * 0.64],
    [0.68, w * 0.42, w * 0.42],
  ]);

/** Creates bare paws instead of shoes, from their height and distance in front of the ankle, and their radii. */
export const paws = (
  fur: Paint,
  [y = 0, ahead = 0]: Row,
  radii: readonly [number, number, number],
): Piece[] =>
  eachSide((n, s) =>
    attachTo(`${n}Foot`, clay(fur, intersect(0.01, ball(s * 0.105, y, ahead, ...radii), above(0)), 0.016)),
  ).flat();
