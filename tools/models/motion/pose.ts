import { Euler, Quaternion, Vector3 } from 'three';
import { type Joints, jointAt } from '../body/figure.ts';
import type { ModelClip } from '../file/model.ts';
import type { Family } from '../file/shares.ts';
import type { Row } from '../shapes/solids.ts';

/** Converts a fraction of a cycle to an angle. */
export const circle = (part: number) => part * 2 * Math.PI;

/** A character at one moment: how far each bone is rotated from its rest pose, and how far the root has moved. */
export class Pose {
  /** Total rotation of each bone, relative to the character. */
  private readonly whole = new Map<string, Quaternion>();
  readonly shift = new Vector3();

  constructor(
    private readonly joints: Joints,
    private readonly family: Family,
  ) {}

  turnOf(bone: string | null): Quaternion {
    if (bone === null) return new Quaternion();
    return this.whole.get(bone) ?? this.turnOf(this.family[bone] ?? null);
  }
  /** Rotates a bone around the character's own axes, in addition to its parent's rotation. */
  turn(bone: string, x: number, y = 0, z = 0) {
    const own = new Quaternion().setFromEuler(new Euler(x, y, z));
    this.whole.set(
      bone,
      this.turnOf(this.family[bone] ?? null)
        .clone()
        .multiply(own),
    );
  }
  /** Points a bone in a direction. `next` is the joint at its end. */
  aim(bone: string, next: string, direction: Row) {
    const parent = this.turnOf(this.family[bone] ?? null);
    const rest = new Vector3(...jointAt(this.joints, next))
      .sub(new Vector3(...jointAt(this.joints, bone)))
      .normalize();
    const wanted = new Vector3(...direction).normalize().applyQuaternion(parent.clone().invert());
    this.whole.set(bone, parent.clone().multiply(new Quaternion().setFromUnitVectors(rest, wanted)));
  }
}

type Moving = {
  readonly joints: Joints;
  readonly family: Family;
  /** Returns the rotation of a bone at rest. */
  readonly turnOf: (bone: string) => Quaternion;
  /** The bones with keyframes in every clip. The first one also changes its position. */
  readonly bones: readonly string[];
};

/** Creates clips from poses. `progress` runs from 0 to 1 over the clip. */
export const clipMaker =
  ({ joints, family, turnOf, bones }: Moving) =>
  (name: string, seconds: number, pose: (pose: Pose, part: number) => void): ModelClip => {
    const frames = Math.max(24, Math.round(seconds * 24));
    const moments = Array.from({ length: frames + 1 }, (_, i) => {
      const made = new Pose(joints, family);
      pose(made, i / frames);
      return made;
    });
    const order = Object.keys(family);
    const local = (at: Pose, bone: string) => {
      const parent = family[bone] ?? null;
      const outer = at.turnOf(parent).clone();
      if (parent !== null) outer.multiply(turnOf(parent));
      return outer.invert().multiply(at.turnOf(bone)).multiply(turnOf(bone));
    };
    const root = bones[0] ?? '';
    return {
      name,
      times: moments.map((_, i) => (i / frames) * seconds),
      tracks: [
        ...bones.map(bone => ({
          node: order.indexOf(bone) + 1,
          moves: 'rotation' as const,
          values: smoothly(moments.map(at => local(at, bone))),
        })),
        {
          node: order.indexOf(root) + 1,
          moves: 'translation' as const,
          values: moments.flatMap(at => new Vector3(...jointAt(joints, root)).add(at.shift).toArray()),
        },
      ],
    };
  };

/**
 * Flattens rotations into one list. A quaternion and its negative are the same rotation: each gets the sign that is closer
 * to the one before, so that no bone turns the long way round.
 */
function smoothly(turns: readonly Quaternion[]): number[] {
  let last = turns[0] ?? new Quaternion();
  return turns.flatMap(turn => {
    const next = turn.clone();
    if (next.dot(last) < 0) next.set(-next.x, -next.y, -next.z, -next.w);
    last = next;
    return next.toArray();
  });
}
