import { Quaternion } from 'three';
import { jointAt } from '../body/figure.ts';
import type { ModelClip } from '../file/model.ts';
import { softly } from '../file/shares.ts';
import type { Pet } from '../pets/legs.ts';
import { circle, clipMaker, type Pose } from './pose.ts';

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

/** Creates the clips of a pet. */
export function petClips({ figure, family, legs }: Pet): ModelClip[] {
  const { joints, name } = figure;
  const moves = MOVES[name];
  if (!moves) throw new Error(`${name} has no moves.`);
  const bones = Object.keys(family).filter(bone => !bone.startsWith('IK'));
  const body = bones[0] ?? '';
  const clip = clipMaker({ joints, family, turnOf: () => new Quaternion(), bones });
  const head = 'Head' in family ? 'Head' : 'Bone003';
  const tail =
    'Tail' in family ? ['Tail'] : ['Bone004', 'Bone005', 'Bone006', 'Bone007'].filter(bone => bone in family);

  /**
   * Moves a paw from its rest position while the body is pitched, by bending two bones of the leg. A paw with a
   * bone of its own stays level.
   */
  function step(
    pose: Pose,
    { chain, tip }: { chain: readonly string[]; tip: readonly number[] },
    to: { y: number; z: number; pitch: number },
  ) {
    const hasPaw = chain.length > 2 && name !== 'dog' && name !== 'fox';
    const [upper = '', lower = ''] = hasPaw ? [chain[0], chain[chain.length - 2]] : chain.slice(-2);
    const paw = hasPaw ? chain.at(-1) : undefined;
    const end = paw ? jointAt(joints, paw) : [0, 0, tip[2] ?? 0];
    const root = jointAt(joints, body);
    const [a, b] = [jointAt(joints, upper), jointAt(joints, lower)];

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
    const way = atan2(dz, dy);
    const atRest = atan2((end[2] ?? 0) - a[2], (end[1] ?? 0) - a[1]);
    const side = sin(atan2(b[2] - a[2], b[1] - a[1]) - atRest) < 0 ? -1 : 1;
    const upperWay = way + side * bend;
    const knee = { y: from.y + first * cos(upperWay), z: from.z + first * sin(upperWay) };
    const lowerWay = atan2(from.z + distance * sin(way) - knee.z, from.y + distance * cos(way) - knee.y);
    const upperTurn = upperWay - atan2(b[2] - a[2], b[1] - a[1]);
    const lowerTurn = lowerWay - atan2((end[2] ?? 0) - b[2], (end[1] ?? 0) - b[1]);
    pose.turn(upper, upperTurn - to.pitch);
    pose.turn(lower, lowerTurn - upperTurn);
    if (paw) pose.turn(paw, -lowerTurn);
  }
  const feet = (['back', 'front'] as const).flatMap(end => {
    const { bones: chains, points } = legs[end];
    return chains.map(chain => ({ chain, tip: points.at(-1) ?? [] }));
  });
  const wag = (pose: Pose, angle: number) => {
    for (const bone of tail) pose.turn(bone, 0, angle / tail.length);
  };

  return [
    clip(moves.idle, 3, (pose, part) => {
      const breath = sin(circle(part));
      pose.turn(head, 0.04 * breath, 0.16 * sin(circle(part) + 1), 0.07 * sin(circle(part) + 2));
      wag(pose, (name === 'dog' ? 0.4 : 0.2) * sin(circle(part * (name === 'dog' ? 6 : 2))));
    }),
    ...moves.gaits.map(gait =>
      clip(gait.clip, gait.seconds, (pose, part) => {
        const isFast = gait.standing < 0.5;
        const pitch = -gait.rock * cos(circle(part) - 0.4);
        pose.shift.y =
          gait.bounce * cos(circle(isFast ? part - 0.85 : 2 * part)) -
          (isFast ? 0.018 : 0.006) * (jointAt(joints, body)[1] / 0.17);
        pose.turn(body, pitch);
        pose.turn(head, -0.8 * pitch + 0.03 * sin(circle(2 * part)));
        wag(pose, 0.3 * sin(circle(part)));
        // Thick paws roll over the ground, which takes back part of each step. Longer steps make up for it.
        const roll = isFast && name === 'dog' ? 1.35 : 1;
        const reach = (roll * gait.speed * gait.seconds * gait.standing) / 2;
        feet.forEach((foot, i) => {
          const at = (part - (gait.beats[i] ?? 0) + 1) % 1;
          const t = (at - gait.standing) / (1 - gait.standing);
          const eased = softly(0, 1, t);
          const place =
            at < gait.standing
              ? { z: reach * (1 - (2 * at) / gait.standing), y: 0 }
              : { z: reach * (2 * eased - 1), y: gait.lift * sin(PI * t) };
          step(pose, foot, { ...place, pitch });
        });
      }),
    ),
  ];
}
