import { Euler, Quaternion, Vector3 } from 'three';
import { type Joints, jointAt } from '../body/figure.ts';
import type { ModelClip } from '../file/model.ts';
import type { Family } from '../file/shares.ts';
import type { Row } from '../shapes/solids.ts';

/** The angle after a part of a round. */
export const circle = (part: number) => part * 2 * Math.PI;

/** How a figure stands at one moment: each bone turned from its rest, and its root moved. */
export class Pose {
  /** How far each bone is turned in all, seen from the figure. */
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
  /** Turns a bone by angles about the figure's own axes, on top of its parent's turn. */
  turn(bone: string, x: number, y = 0, z = 0) {
    const own = new Quaternion().setFromEuler(new Euler(x, y, z));
    this.whole.set(
      bone,
      this.turnOf(this.family[bone] ?? null)
        .clone()
        .multiply(own),
    );
  }
  /** Points a bone, which leads to another, in a direction. */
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
  /** How a bone is turned at rest. */
  readonly turnOf: (bone: string) => Quaternion;
  /** The bones that every clip keys; the first one is also moved. */
  readonly bones: readonly string[];
};

/** Makes clips from poses; `part` runs from 0 to 1 over the clip. */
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

/** A turn and its negative are the same; neighbours on the same side leave no long way round between them. */
function smoothly(turns: readonly Quaternion[]): number[] {
  let last = turns[0] ?? new Quaternion();
  return turns.flatMap(turn => {
    const next = turn.clone();
    if (next.dot(last) < 0) next.set(-next.x, -next.y, -next.z, -next.w);
    last = next;
    return next.toArray();
  });
}
