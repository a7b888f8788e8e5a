import { Euler, Quaternion, Vector3 } from 'three';
import { getJoint, type Joints } from '../body/character.ts';
import type { ModelClip } from '../file/model.ts';
import type { BoneParents } from '../file/weights.ts';
import type { Row } from '../shapes/solids.ts';

/** Converts a fraction of a cycle to an angle. */
export const toAngle = (progress: number) => progress * 2 * Math.PI;

/** A character at one moment: how far each bone is rotated from its rest pose, and how far the root has moved. */
export class Pose {
  /** Total rotation of each bone, relative to the character. */
  private readonly rotations = new Map<string, Quaternion>();
  readonly shift = new Vector3();

  constructor(
    private readonly joints: Joints,
    private readonly boneParents: BoneParents,
  ) {}

  getRotation(bone: string | null): Quaternion {
    if (bone === null) return new Quaternion();
    return this.rotations.get(bone) ?? this.getRotation(this.boneParents[bone] ?? null);
  }
  /** Rotates a bone around the character's own axes, in addition to its parent's rotation. */
  rotate(bone: string, x: number, y = 0, z = 0) {
    const own = new Quaternion().setFromEuler(new Euler(x, y, z));
    this.rotations.set(
      bone,
      this.getRotation(this.boneParents[bone] ?? null)
        .clone()
        .multiply(own),
    );
  }
  /** Points a bone in a direction. `next` is the joint at its end. */
  aim(bone: string, next: string, direction: Row) {
    const parent = this.getRotation(this.boneParents[bone] ?? null);
    const rest = new Vector3(...getJoint(this.joints, next))
      .sub(new Vector3(...getJoint(this.joints, bone)))
      .normalize();
    const target = new Vector3(...direction).normalize().applyQuaternion(parent.clone().invert());
    this.rotations.set(bone, parent.clone().multiply(new Quaternion().setFromUnitVectors(rest, target)));
  }
}

type ClipOptions = {
  readonly joints: Joints;
  readonly boneParents: BoneParents;
  readonly getRestRotation: (bone: string) => Quaternion;
  /** The bones with keyframes in every clip. The first one also changes its position. */
  readonly bones: readonly string[];
};

/** Creates clips from poses. `progress` runs from 0 to 1 over the clip. */
export const createClipMaker =
  ({ joints, boneParents, getRestRotation, bones }: ClipOptions) =>
  (name: string, seconds: number, pose: (pose: Pose, progress: number) => void): ModelClip => {
    const frames = Math.max(24, Math.round(seconds * 24));
    const moments = Array.from({ length: frames + 1 }, (_, i) => {
      const made = new Pose(joints, boneParents);
      pose(made, i / frames);
      return made;
    });
    const order = Object.keys(boneParents);
    const local = (at: Pose, bone: string) => {
      const parent = boneParents[bone] ?? null;
      const outer = at.getRotation(parent).clone();
      if (parent !== null) outer.multiply(getRestRotation(parent));
      return outer.invert().multiply(at.getRotation(bone)).multiply(getRestRotation(bone));
    };
    const root = bones[0] ?? '';
    return {
      name,
      times: moments.map((_, i) => (i / frames) * seconds),
      tracks: [
        ...bones.map(bone => ({
          node: order.indexOf(bone) + 1,
          property: 'rotation' as const,
          values: flattenRotations(moments.map(at => local(at, bone))),
        })),
        {
          node: order.indexOf(root) + 1,
          property: 'translation' as const,
          values: moments.flatMap(at => new Vector3(...getJoint(joints, root)).add(at.shift).toArray()),
        },
      ],
    };
  };

/**
 * Flattens rotations into one list. A quaternion and its negative are the same rotation: each gets the sign that is closer
 * to the one before, so that no bone turns the long way round.
 */
function flattenRotations(rotations: readonly Quaternion[]): number[] {
  let last = rotations[0] ?? new Quaternion();
  return rotations.flatMap(rotation => {
    const next = rotation.clone();
    if (next.dot(last) < 0) next.set(-next.x, -next.y, -next.z, -next.w);
    last = next;
    return next.toArray();
  });
}
