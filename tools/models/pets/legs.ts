import type { Character, Joints } from '../body/character.ts';
import type { BoneParents } from '../file/weights.ts';
import { clay } from '../shapes/clay.ts';
import { cord } from '../shapes/cord.ts';
import { attachTo, type Paint, type Pieces } from '../shapes/pieces.ts';
import { above, ball, intersect, type Row } from '../shapes/solids.ts';

/** A pair of legs, built from round pieces between the joints, with a paw at the end. */
export type Leg = {
  /** The bones of the left leg and of the right leg, from the body down. */
  readonly bones: readonly [left: readonly string[], right: readonly string[]];
  /** Where the bones of the left leg start, and where the last one ends. */
  readonly points: readonly Row[];
  readonly radii: Row;
};
/** A pet, with the bones and legs that its clips move. */
export type Pet = {
  readonly character: Character;
  readonly boneParents: BoneParents;
  readonly legs: { readonly front: Leg; readonly back: Leg };
};

const right = (bones: readonly string[]) => bones.map(bone => bone.replace(/L(?=\d|$)/, 'R'));
export const withRightBones = (bones: readonly string[]): Leg['bones'] => [bones, right(bones)];
const makeSides = <T>({ bones }: Leg, make: (bones: readonly string[], side: 1 | -1) => T): T[] => [
  make(bones[0], 1),
  make(bones[1], -1),
];
export const legJoints = (...legs: readonly Leg[]): Joints =>
  Object.fromEntries(
    legs.flatMap(leg =>
      makeSides(leg, (bones, s) =>
        bones.map((bone, i) => {
          const [x = 0, y = 0, z = 0] = leg.points[i] ?? [];
          return [bone, [s * x, y, z]] as const;
        }),
      ).flat(),
    ),
  );
/** Creates both legs of a pair. The last colour continues down to the paw. */
export const legPieces = (leg: Leg, ...colors: readonly [Paint, ...Paint[]]): Pieces => {
  const getColor = (i: number) => colors[i] ?? colors.at(-1) ?? colors[0];
  return makeSides(leg, (bones, s) =>
    bones.map((bone, i) => {
      const end = (k: number, size = 1) => {
        const [x = 0, y = 0, z = 0] = leg.points[k] ?? [];
        return [s * x, y, z, (leg.radii[k] ?? 0) * size];
      };
      // Where the colour changes at a joint, the lower piece is thinner, so that it stays inside the
      // upper one when the leg folds.
      const isNew = i > 0 && getColor(i) !== getColor(i - 1);
      return attachTo(
        bone,
        cord(getColor(i), [end(i, isNew ? 0.92 : 1), end(i + 1)], { sides: 24, tuck: true }),
      );
    }),
  );
};
type Paw = {
  readonly x: number;
  readonly z: number;
  readonly wide: number;
  readonly long?: number;
};
export const paws = (leg: Leg, color: Paint, { x, z, wide, long = 1.35 }: Paw): Pieces =>
  makeSides(leg, (bones, s) =>
    attachTo(
      bones.at(-1) ?? '',
      clay(
        color,
        intersect(wide * 0.1, ball(s * x, wide * 0.62, z, wide, wide * 0.8, wide * long), above(0)),
        wide / 4,
      ),
    ),
  );
/** Returns the parent of each bone in the legs. The first bone of each leg hangs from the body. */
export const getLegParents = (body: string, ...legs: readonly Leg[]): BoneParents =>
  Object.fromEntries(
    legs.flatMap(({ bones }) =>
      bones.flatMap(chain => chain.map((bone, i) => [bone, chain[i - 1] ?? body] as const)),
    ),
  );
