import { eachSide, type Joints } from '../../body/figure.ts';
import { skeleton } from '../../body/skeleton.ts';
import { hemmed } from '../../clothes/tops.ts';
import { clay } from '../../shapes/clay.ts';
import { type Paint, type Piece, tag } from '../../shapes/pieces.ts';
import { above, ball, common, type Row } from '../../shapes/solids.ts';

/** The skeleton of the small people, who have short limbs and a head half as tall as they are. */
export const shortBones = (more: Partial<Parameters<typeof skeleton>[0]> = {}) =>
  skeleton({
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
export const withTail = (joints: Joints, way: readonly Row[], bone = 'tail'): Joints => ({
  ...joints,
  [bone]: way[0]?.slice(0, 3) ?? [],
  [`${bone}End`]: [0, 1, 2].map(axis => way.reduce((sum, at) => sum + (at[axis] ?? 0), 0) / way.length),
});
export const shortTorso = (hem = 0.2, w = 0.19) =>
  hemmed([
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
    tag(`${n}Foot`, clay(fur, common(0.01, ball(s * 0.105, y, ahead, ...radii), above(0)), 0.016)),
  ).flat();
