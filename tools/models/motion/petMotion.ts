import { Quaternion } from 'three';
import { getJoint } from '../body/character.ts';
import type { ModelClip } from '../file/model.ts';
import { smoothstep } from '../file/weights.ts';
import type { Pet } from '../pets/legs.ts';
import { createClipMaker, type Pose, toAngle } from './pose.ts';

const { PI, acos, atan2, cos, hypot, max, min, sin } = Math;

type Gait = {
  readonly clip: string;
  readonly seconds: number;
  /** Metres per second over the ground. */
  readonly speed: number;
  /** Fraction of the cycle that a paw is on the ground. */
  readonly standing: number;
  /** When each paw lands, as a fraction of the cycle: back left, back right, front left, front right. */
  readonly beats: readonly [number, number, number, number];
  readonly lift: number;
  /** How high the body bounces, in metres, and how far it rocks, in radians. */
  readonly bounce: number;
  readonly rock: number;
};
const WALK = {
  standing: 0.56,
  beats: [0, 0.5, 0.25, 0.75],
  lift: 0.022,
  bounce: 0.003,
  rock: 0.015,
} as const;
/** A gallop is mostly in the air. This makes the strides long, so that short legs don't have to move too fast. */
const GALLOP = { standing: 0.2, beats: [0, 0.1, 0.5, 0.6], lift: 0.04, bounce: 0.015, rock: 0.12 } as const;

const MOVES: Readonly<Record<string, { readonly idle: string; readonly gaits: readonly Gait[] }>> = {
  cat: {
    idle: 'CatArmature|Idle',
    gaits: [
      { clip: 'CatArmature|Walking', seconds: 0.45, speed: 0.4, ...WALK, lift: 0.016 },
      { clip: 'CatArmature|Running', seconds: 0.36, speed: 1.8, ...GALLOP, lift: 0.03 },
    ],
  },
  dog: {
    idle: 'Idle',
    gaits: [
      { clip: 'Walk', seconds: 0.46, speed: 0.45, ...WALK },
      { clip: 'Gallop', seconds: 0.42, speed: 1.4, ...GALLOP, standing: 0.15 },
    ],
  },
  rabbit: {
    idle: 'Armature|Basic',
    gaits: [
      {
        clip: 'Armature|Running',
        seconds: 0.4,
        speed: 1.5,
        ...GALLOP,
        standing: 0.13,
        beats: [0, 0, 0.5, 0.56],
        lift: 0.03,
        bounce: 0.025,
      },
    ],
  },
  fox: {
    idle: 'Idle',
    gaits: [
      { clip: 'Walk', seconds: 0.44, speed: 0.45, ...WALK },
      { clip: 'Gallop', seconds: 0.36, speed: 1.8, ...GALLOP },
    ],
  },
};

export function petClips({ character, boneParents, legs }: Pet): ModelClip[] {
  const { joints, name } = character;
  const moves = MOVES[name];
  if (!moves) throw new Error(`${name} has no moves.`);
  const bones = Object.keys(boneParents).filter(bone => !bone.startsWith('IK'));
  const body = bones[0] ?? '';
  const clip = createClipMaker({ joints, boneParents, getRestRotation: () => new Quaternion(), bones });
  const head = 'Head' in boneParents ? 'Head' : 'Bone003';
  const tail =
    'Tail' in boneParents
      ? ['Tail']
      : ['Bone004', 'Bone005', 'Bone006', 'Bone007'].filter(bone => bone in boneParents);

  /**
   * Moves a paw from its rest position while the body is pitched, by bending two bones of the leg. A paw with a
   * bone of its own stays level.
   */
  function movePaw(
    pose: Pose,
    { chain, tip }: { chain: readonly string[]; tip: readonly number[] },
    to: { y: number; z: number; pitch: number },
  ) {
    const hasPaw = chain.length > 2 && name !== 'dog' && name !== 'fox';
    const [upper = '', lower = ''] = hasPaw ? [chain[0], chain[chain.length - 2]] : chain.slice(-2);
    const paw = hasPaw ? chain.at(-1) : undefined;
    const end = paw ? getJoint(joints, paw) : [0, 0, tip[2] ?? 0];
    const root = getJoint(joints, body);
    const [a, b] = [getJoint(joints, upper), getJoint(joints, lower)];

    const [ry, rz] = [a[1] - root[1], a[2] - root[2]];
    const from = {
      y: root[1] + pose.shift.y + ry * cos(to.pitch) - rz * sin(to.pitch),
      z: root[2] + pose.shift.z + ry * sin(to.pitch) + rz * cos(to.pitch),
    };
    const [dy, dz] = [(end[1] ?? 0) + to.y - from.y, (end[2] ?? 0) + to.z - from.z];
    const first = hypot(b[1] - a[1], b[2] - a[2]);
    const second = hypot((end[1] ?? 0) - b[1], (end[2] ?? 0) - b[2]);
    const distance = max(Math.abs(first - second) * 1.02, min((first + second) * 0.9995, hypot(dy, dz)));
    const bend = acos((first ** 2 + distance ** 2 - second ** 2) / (2 * first * distance));
    // The middle joint bends to the same side as at rest.
    const legAngle = atan2(dz, dy);
    const restAngle = atan2((end[2] ?? 0) - a[2], (end[1] ?? 0) - a[1]);
    const side = sin(atan2(b[2] - a[2], b[1] - a[1]) - restAngle) < 0 ? -1 : 1;
    const upperAngle = legAngle + side * bend;
    const knee = { y: from.y + first * cos(upperAngle), z: from.z + first * sin(upperAngle) };
    const lowerAngle = atan2(
      from.z + distance * sin(legAngle) - knee.z,
      from.y + distance * cos(legAngle) - knee.y,
    );
    const upperTurn = upperAngle - atan2(b[2] - a[2], b[1] - a[1]);
    const lowerTurn = lowerAngle - atan2((end[2] ?? 0) - b[2], (end[1] ?? 0) - b[1]);
    pose.rotate(upper, upperTurn - to.pitch);
    pose.rotate(lower, lowerTurn - upperTurn);
    if (paw) pose.rotate(paw, -lowerTurn);
  }
  const feet = (['back', 'front'] as const).flatMap(end => {
    const { bones: chains, points } = legs[end];
    return chains.map(chain => ({ chain, tip: points.at(-1) ?? [] }));
  });
  const wagTail = (pose: Pose, angle: number) => {
    for (const bone of tail) pose.rotate(bone, 0, angle / tail.length);
  };

  return [
    clip(moves.idle, 3, (pose, progress) => {
      const breath = sin(toAngle(progress));
      pose.rotate(head, 0.04 * breath, 0.16 * sin(toAngle(progress) + 1), 0.07 * sin(toAngle(progress) + 2));
      wagTail(pose, (name === 'dog' ? 0.4 : 0.2) * sin(toAngle(progress * (name === 'dog' ? 6 : 2))));
    }),
    ...moves.gaits.map(gait =>
      clip(gait.clip, gait.seconds, (pose, progress) => {
        const isFast = gait.standing < 0.5;
        const pitch = -gait.rock * cos(toAngle(progress) - 0.4);
        pose.shift.y =
          gait.bounce * cos(toAngle(isFast ? progress - 0.85 : 2 * progress)) -
          (isFast ? 0.018 : 0.006) * (getJoint(joints, body)[1] / 0.17);
        pose.rotate(body, pitch);
        pose.rotate(head, -0.8 * pitch + 0.03 * sin(toAngle(2 * progress)));
        wagTail(pose, 0.3 * sin(toAngle(progress)));
        // Thick paws roll over the ground, which takes back part of each step. Longer steps make up for it.
        const roll = isFast && name === 'dog' ? 1.35 : 1;
        const reach = (roll * gait.speed * gait.seconds * gait.standing) / 2;
        feet.forEach((foot, i) => {
          const at = (progress - (gait.beats[i] ?? 0) + 1) % 1;
          const t = (at - gait.standing) / (1 - gait.standing);
          const eased = smoothstep(0, 1, t);
          const offset =
            at < gait.standing
              ? { z: reach * (1 - (2 * at) / gait.standing), y: 0 }
              : { z: reach * (2 * eased - 1), y: gait.lift * sin(PI * t) };
          movePaw(pose, foot, { ...offset, pitch });
        });
      }),
    ),
  ];
}
