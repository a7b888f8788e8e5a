/*
 * Builds two clips that hold a pet still, one sitting and one lying, by posing the model itself
 * and reading back where its bones end up. A table names the bones of each pet, and the direction
 * constants say where leg and tail bones should point in world space. The builder first saves the
 * rest transforms and measures the paws, which must happen before anything turns. For each pose it
 * then starts from rest, pitches the body, aims the limbs from the body outwards, moves the IK
 * targets along and sets the pet on the floor. At the end the model is back at rest.
 */
import {
  AnimationClip,
  Bone,
  Box3,
  type Object3D,
  Quaternion,
  QuaternionKeyframeTrack,
  SkinnedMesh,
  Vector3,
  VectorKeyframeTrack,
} from 'three';
import { getBones } from '#scene/models.ts';
import type { Triple } from '#scene/pieces.ts';
import { setWorldRotation } from '../body/motion/turnBones.ts';
import type { PetPose } from '../body/petModel.ts';

type Leg = {
  readonly bones: readonly string[];
  /** The paw's IK target, if the skeleton has one. */
  readonly target?: string;
};

type Skeleton = {
  readonly body: string;
  readonly head: string;
  /** How far the pet sits up, in radians. Pets with longer front legs sit up further. */
  readonly sitsUp: number;
  /**
   * Left must come first: applyPose pairs the first leg with +x and the second with -x, which are
   * left and right for a pet facing +z.
   */
  readonly front: readonly [left: Leg, right: Leg];
  readonly back: readonly [left: Leg, right: Leg];
  /** Bones of the tail, if the pet has one. A tail with a single bone tilts instead of curling. */
  readonly tail?: readonly string[];
};

const leg = (...bones: string[]): Leg => ({ bones });
const bunnyLegs = (side: 'L' | 'R') => ({
  front: leg(`FrontUpLeg_${side}`, `FrontLeg_${side}`, `FrontPaw_${side}`),
  back: leg(`BackUpLeg_${side}`, `BackLeg_${side}`, `BackLeg_${side}001`, `BackPaw_${side}`),
});
const dogLegs = (side: 'L' | 'R') => ({
  front: { bones: [`FrontUpperLeg${side}`, `FrontLowerLeg${side}`], target: `IKFrontLeg${side}` },
  back: {
    bones: [`BackLeg${side}`, `BackUpperLeg${side}`, `BackLowerLeg${side}`],
    target: `IKBackLeg${side}`,
  },
});

const bunny = [bunnyLegs('L'), bunnyLegs('R')] as const;
const dog = [dogLegs('L'), dogLegs('R')] as const;
const DOG: Skeleton = {
  body: 'Back',
  head: 'Head',
  sitsUp: 0.65,
  front: [dog[0].front, dog[1].front],
  back: [dog[0].back, dog[1].back],
  tail: ['Tail'],
};

const PET_SKELETONS = {
  cat: {
    body: 'Bone',
    head: 'Bone003',
    sitsUp: 0.55,
    front: [leg('Bone014', 'Bone015', 'Bone016'), leg('Bone017', 'Bone018', 'Bone019')],
    back: [leg('Bone008', 'Bone009', 'Bone010'), leg('Bone011', 'Bone012', 'Bone013')],
    tail: ['Bone004', 'Bone005', 'Bone006', 'Bone007'],
  },
  dog: DOG,
  rabbit: {
    body: 'Hips',
    head: 'Head',
    sitsUp: 0.55,
    front: [bunny[0].front, bunny[1].front],
    back: [bunny[0].back, bunny[1].back],
  },
  fox: { ...DOG, sitsUp: 0.88 },
} as const satisfies Record<string, Skeleton>;

export type PetFile = keyof typeof PET_SKELETONS;

/** Directions of the bones in a leg, from the body outwards. Front legs with only two bones skip `middle`. */
const FRONT: Record<PetPose, { first: Triple; middle: Triple; last: Triple }> = {
  sit: { first: [0, -1, 0.05], middle: [0, -1, 0.1], last: [0, -0.85, 0.4] },
  lie: { first: [0, -0.25, -1], middle: [0, -0.15, 1], last: [0, -0.1, 1] },
};
/**
 * The thigh points forwards and the shin folds back under it. The sideways 0.12 is for the left
 * leg, and applyPose negates it for the right.
 */
const BACK: Record<PetPose, readonly [thigh: Triple, shin: Triple]> = {
  sit: [
    [0.12, -0.25, 1],
    [0, -0.15, -1],
  ],
  lie: [
    [0.12, -0.18, 1],
    [0, -0.2, -1],
  ],
};
/**
 * Serves the third and the fourth bone of a back leg, so legs with three bones use it once.
 */
const BACK_END: Triple = [0, -0.1, 1];
/** Directions of the bones in a tail, which curls to the side. */
const TAIL: readonly Triple[] = [
  [0.25, -0.4, -1],
  [1, -0.15, -0.4],
  [1, 0, 0.4],
];

/** Returns the lowest point of whatever moves with a bone, relative to the bone. */
function findSole(model: Object3D, bone: Object3D): Vector3 | null {
  let lowest: Vector3 | null = null;
  const place = new Vector3();
  model.traverse(mesh => {
    if (!(mesh instanceof SkinnedMesh)) return;
    // A bone outside this mesh's skeleton gives -1, and the mesh is skipped.
    const index = bone instanceof Bone ? mesh.skeleton.bones.indexOf(bone) : -1;
    const { skinIndex, skinWeight, position } = mesh.geometry.attributes;
    if (index < 0 || !skinIndex || !skinWeight || !position) return;
    for (let vertex = 0; vertex < position.count; vertex += 1) {
      // A vertex counts only if this bone has more than half of its weight, so skin shared evenly
      // around a joint is ignored.
      const isBound = [0, 1, 2, 3].some(
        at => skinIndex.getComponent(vertex, at) === index && skinWeight.getComponent(vertex, at) > 0.5,
      );
      if (!isBound) continue;
      mesh.localToWorld(mesh.getVertexPosition(vertex, place));
      // The clone is needed because `place` is overwritten by the next vertex.
      if (!lowest || place.y < lowest.y) lowest = place.clone();
    }
  });
  return lowest && bone.worldToLocal(lowest);
}

/** Creates two clips, "PetSit" and "PetLie". The pet must stand at the origin, face +z and not have a parent yet. */
export function buildPetRestPoses(model: Object3D, file: PetFile): AnimationClip[] {
  const skeleton: Skeleton = PET_SKELETONS[file];
  model.updateMatrixWorld(true);
  const bones = getBones(model);
  const byName = new Map(bones.map(bone => [bone.name, bone]));
  const findBone = (name: string) => {
    const bone = byName.get(name);
    if (!bone) throw new Error(`Pet ${file} is missing pose bone ${name}`);
    return bone;
  };
  const body = byName.get(skeleton.body);
  if (!body) throw new Error(`Pet ${file} is missing its body bone`);

  // Cloned, because posing changes the live vectors and quaternions in place.
  const rest = [model, ...bones].map(node => ({
    node,
    position: node.position.clone(),
    rotation: node.quaternion.clone(),
  }));
  const restore = () => {
    for (const { node, position, rotation } of rest) {
      node.position.copy(position);
      node.quaternion.copy(rotation);
    }
    model.updateMatrixWorld(true);
  };
  // Measured at rest and kept in the last bone's own space, so the tip follows the bone into any
  // pose. Without an IK target, the lowest skin point stands in for it, or null if no vertex
  // qualifies.
  const legs = [...skeleton.front, ...skeleton.back].map(({ bones: names, target }) => {
    const last = findBone(names.at(-1) ?? '');
    const held = target === undefined ? null : findBone(target);
    const tip = held ? last.worldToLocal(held.getWorldPosition(new Vector3())) : findSole(model, last);
    return { last, held, tip };
  });

  const turn = new Quaternion();
  // Multiplying from the left turns the bone around the world's x axis, whatever its own axes are.
  // A negative angle lifts the front of a pet that faces +z.
  const pitch = (bone: Bone, angle: number) => {
    turn.setFromAxisAngle(new Vector3(1, 0, 0), angle);
    setWorldRotation(bone, turn.multiply(bone.getWorldQuaternion(new Quaternion())));
  };
  // Applies the shortest turn from the current direction to the wanted one. It overwrites `end`,
  // so pass a fresh vector. Without an end the bone keeps its rotation.
  const aim = (bone: Bone, end: Vector3 | null, [x, y, z]: Triple) => {
    if (!end) return;
    const now = end.sub(bone.getWorldPosition(new Vector3())).normalize();
    turn.setFromUnitVectors(now, new Vector3(x, y, z).normalize());
    setWorldRotation(bone, turn.multiply(bone.getWorldQuaternion(new Quaternion())));
  };
  // Goes from the body outwards, because turning a bone moves the ones after it. Each end is
  // therefore read only when its bone's turn comes.
  const aimAll = (names: readonly string[], directions: readonly Triple[]) => {
    const chain = names.map(findBone);
    for (const [at, bone] of chain.entries()) {
      const direction = directions[at];
      const next = chain[at + 1];
      const tip = legs.find(({ last }) => last === bone)?.tip;
      // The last bone has no next one to point at, so a leg uses its measured tip. The last bone
      // of a tail gets null and isn't aimed.
      const end = next ? next.getWorldPosition(new Vector3()) : tip ? bone.localToWorld(tip.clone()) : null;
      if (direction) aim(bone, end, direction);
    }
  };

  function applyPose(pose: PetPose): void {
    // Without this, lying would start from the sitting pose.
    restore();
    const isStiff = skeleton.tail?.length === 1;
    if (body && pose === 'sit') {
      pitch(body, -skeleton.sitsUp);
      // Keep the head nearly level, and a stiff tail out of the floor.
      pitch(findBone(skeleton.head), skeleton.sitsUp - 0.1);
      if (isStiff) pitch(findBone(skeleton.tail?.[0] ?? ''), skeleton.sitsUp + 0.2);
    }
    for (const [side, out] of [1, -1].entries()) {
      const { first, middle, last } = FRONT[pose];
      const front = skeleton.front[side]?.bones ?? [];
      aimAll(front, front.length === 3 ? [first, middle, last] : [first, last]);
      const [[x, y, z], shin] = BACK[pose];
      // Surplus directions are ignored, so four entries suit both the rabbit's four bones and the
      // three of the others.
      aimAll(skeleton.back[side]?.bones ?? [], [[x * out, y, z], shin, BACK_END, BACK_END]);
    }
    if (skeleton.tail && !isStiff) aimAll(skeleton.tail, TAIL);
    // The targets must move with the paws, or they would stay where the paws were at rest.
    // Positions are relative to the parent, hence the way through world space.
    for (const { last, held, tip } of legs)
      if (held?.parent && tip) held.position.copy(held.parent.worldToLocal(last.localToWorld(tip.clone())));
    model.updateMatrixWorld(true);
    // Measures the posed vertices, so the matrices must be current. If the lowest is at -0.12, the
    // model rises by 0.12.
    model.position.y -= new Box3().setFromObject(model, true).min.y;
  }

  const clips = (['sit', 'lie'] as const).map(pose => {
    applyPose(pose);
    // A track name without a node addresses the root that plays the clip. The arrays are copies,
    // so the next pose can't change them.
    const tracks = [
      new VectorKeyframeTrack('.position', [0], model.position.toArray()),
      ...bones.flatMap(({ name, position, quaternion }) => [
        new VectorKeyframeTrack(`${name}.position`, [0], position.toArray()),
        new QuaternionKeyframeTrack(`${name}.quaternion`, [0], quaternion.toArray()),
      ]),
    ];
    return new AnimationClip(pose === 'sit' ? 'PetSit' : 'PetLie', 1, tracks);
  });
  restore();
  return clips;
}
