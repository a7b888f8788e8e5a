/*
 * Poses a humanoid model by calculating bone rotations for every frame. A frame first advances the
 * shared `now` state, then works from the hips outwards, because each joint is set relative to the
 * turn its parent has just received. Feet and body height come after both legs, since they compare
 * the two, and held things, blending, hem and tails follow once the bones are set. During creation
 * one idle frame is posed before `dress` runs, so that clothes are fitted to a posed body with an
 * upright head.
 */
import { Bone, Euler, Group, Mesh, type Object3D, Quaternion, SkinnedMesh, Vector3 } from 'three';
import { cloneWithBones, getNodes } from '#scene/models.ts';
import type { DressAnyHead } from '../accessories/dress.ts';
import { type CharacterBody, type CharacterPose, USUAL_HEIGHT } from '../body/characterBody.ts';
import { createHem } from '../body/hanging/hem.ts';
import { createTails } from '../body/hanging/tails.ts';
import { createBlinking } from '../body/motion/blinking.ts';
import { createHold, getHandSize, getPalm } from '../body/motion/holding.ts';
import { aimArm, aimLeg, getShinAngle } from '../body/motion/limbPoses.ts';
import { isOnBack } from '../body/motion/lying.ts';
import { createMoment } from '../body/motion/moment.ts';
import { getGait, getNamedStyles, type MotionStyles } from '../body/motion/motionStyles.ts';
import { createPoseChange } from '../body/motion/poseChange.ts';
import { HIPS_OVER_SEAT, seatedLegs, USUAL_SEAT } from '../body/motion/seatedLegs.ts';
import {
  getEmoteLift,
  getEmoteTurn,
  getIdleBob,
  getIdleTilt,
  getIdleTurn,
  getLean,
  WATCHED_ITEMS,
} from '../body/motion/trunkPoses.ts';
import { createWalk, WALKING_PACE } from '../body/motion/walking.ts';
import type { HumanoidBone, VrmRig } from './vrmRig.ts';

/** A bone with its rest pose. `turn` is its current rotation relative to that pose, in the model's coordinates. */
type Joint = {
  readonly node: Object3D;
  /**
   * Must have length 1, because `point` passes it to `setFromUnitVectors`.
   */
  readonly dir: Vector3;
  readonly restWorld: Quaternion;
  readonly parentRestInverse: Quaternion;
  readonly turn: Quaternion;
};

type AnimatorOptions = {
  readonly rig: VrmRig;
  readonly styles: MotionStyles;
  readonly dress: DressAnyHead;
  /** Animates this model instead of a copy of the rig's model. */
  readonly model?: Object3D;
};

/** Animates a model that has no animation clips. All its motions are calculated here. */
export function createVrmAnimator({
  rig,
  styles: given,
  dress,
  model = cloneWithBones(rig.scene),
}: AnimatorOptions): CharacterBody {
  const styles = getNamedStyles(given);
  const gait = getGait(styles.walk, rig.hipY);
  const walk = createWalk(rig, gait);
  const ankle = rig.hipY - rig.thigh - rig.shin;
  const getSeatedLegs = (height: number) => seatedLegs({ ...rig, ankle }, height, getShinAngle(styles));
  const handSize = getHandSize(styles.held, rig);

  // The rig refers to bones, hands and blinking meshes by their index in this list, so `model`
  // must keep the node order of the scene that was analysed.
  const nodes = getNodes(model);
  const nodeAt = (index: number) => nodes[index] ?? model;
  // Each call creates a separate joint with its own `turn`. Code that poses a bone and code that
  // reads its turn must therefore share one result.
  const findJoint = (name: HumanoidBone): Joint | undefined => {
    const rest = rig.rest.get(name);
    return (
      rest && {
        node: nodeAt(rest.index),
        dir: rest.dir,
        restWorld: rest.parentWorld.clone().multiply(rest.local),
        parentRestInverse: rest.parentWorld.clone().invert(),
        turn: new Quaternion(),
      }
    );
  };
  const joint = (name: HumanoidBone): Joint => {
    const found = findJoint(name);
    if (!found) throw new Error('Avatar is missing humanoid bones.');
    return found;
  };
  const hips = joint('hips');
  const spine = joint('spine');
  // Without a chest or neck bone, the fallback is the very same joint object, not a copy.
  // `animate` compares these objects to avoid bending one joint twice, and children can still read
  // `chest.turn` or `neck.turn` as usual.
  const chest = findJoint('chest') ?? spine;
  const neck = findJoint('neck') ?? chest;
  const head = joint('head');
  // The side of x on which the left arm lies at rest, so that `out` points away from the body for
  // models facing either way.
  const facing = Math.sign(joint('leftUpperArm').dir.x) || 1;
  const limbs = (side: 'left' | 'right') => ({
    isLeft: side === 'left',
    out: side === 'left' ? facing : -facing,
    upperArm: joint(`${side}UpperArm`),
    lowerArm: joint(`${side}LowerArm`),
    hand: nodeAt(side === 'left' ? rig.leftHand : rig.hand),
    upperLeg: joint(`${side}UpperLeg`),
    lowerLeg: joint(`${side}LowerLeg`),
    foot: findJoint(`${side}Foot`),
    step: { thigh: 0, shin: 0, toes: 0 },
    seated: getSeatedLegs(USUAL_SEAT),
    toLap: rig.toLap,
    standOff: (rig.side + 0.6 * handSize) / rig.armReach,
    isUnderSkirt: nodes.some(({ userData }) => userData.lap),
    /** How far the ankle is below the hip. */
    depth: 0,
  });
  const left = limbs('left');
  const right = limbs('right');
  const sides = [left, right] as const;
  const blinking = createBlinking(
    rig.blink.flatMap(({ index, morph, weight }) => {
      const mesh = nodes[index];
      return mesh instanceof Mesh && mesh.morphTargetInfluences
        ? [{ influences: mesh.morphTargetInfluences, morph, weight }]
        : [];
    }),
  );

  const object = new Group();
  const pivot = new Group();
  pivot.add(model);
  object.add(pivot);

  const moment = createMoment(styles.held);
  const { now } = moment;
  let seatHeight = USUAL_SEAT;
  const look = { yaw: 0, pitch: 0 };
  let clothes: ReturnType<DressAnyHead> | null = null;

  const rotation = new Quaternion();
  const inverse = new Quaternion();
  // Turn the head sideways before bending it. Otherwise a head bent over a book would tip to the side.
  const euler = new Euler(0, 0, 0, 'YXZ');
  const aim = { upper: new Vector3(), lower: new Vector3() };

  // A bone's rotation in the model is `turn * restWorld`, and its parent's is `parent` times the
  // parent's rest rotation. Undoing the second gives the local rotation. If both turns are
  // identity, the result is the bone's rest rotation.
  function apply({ node, turn, restWorld, parentRestInverse }: Joint, parent: Quaternion): void {
    node.quaternion
      .copy(parentRestInverse)
      .multiply(inverse.copy(parent).invert())
      .multiply(turn)
      .multiply(restWorld);
  }
  /** Turns a bone relative to `from`. `parent` is the turn of its parent bone. */
  function bend(bone: Joint, from: Quaternion, x: number, y: number, z: number, parent = from): void {
    bone.turn.copy(from).multiply(rotation.setFromEuler(euler.set(x, y, z)));
    apply(bone, parent);
  }
  // Aims a bone along a direction in the model's coordinates by the shortest rotation from its
  // rest direction. It overwrites `direction`, so read whatever you need from it first.
  function point(bone: Joint, parent: Quaternion, direction: Vector3): void {
    direction.normalize().applyQuaternion(inverse.copy(parent).invert());
    bone.turn.copy(parent).multiply(rotation.setFromUnitVectors(bone.dir, direction));
    apply(bone, parent);
  }

  // Offset from the model's standing height. With a straight leg, `depth` equals thigh plus shin
  // and the offset is 0. With thigh 0.42, shin 0.4 and depths of 0.7 and 0.8, the body sinks by
  // 0.02.
  function rise(): number {
    const { pose } = now;
    let height: number;
    if (pose === 'sit') height = HIPS_OVER_SEAT - rig.hipY;
    else if (pose === 'walk') height = walk.rise();
    // Keep the lower foot on the floor.
    else height = Math.max(left.depth, right.depth) - rig.thigh - rig.shin;
    height += getIdleBob(now, styles);
    return height + getEmoteLift(now);
  }

  function turnHead(): void {
    const { time, pose, emote } = now;
    const isWalking = pose === 'walk';
    const isAtTablet = styles.tablet && !isWalking;
    const nod = emote === 'yes' ? Math.sin(12 * time) * 0.25 : 0;
    const shake = emote === 'no' ? Math.sin(12 * time) * 0.4 : 0;
    // The tablet replaces this tilt. Otherwise a tilt other than 0 wins over watching an item,
    // which wins over sipping.
    let tilt = getIdleTilt(now, styles);
    if (isAtTablet) tilt = -0.35 + Math.sin(0.6 * time) * 0.04;
    else if (tilt === 0 && WATCHED_ITEMS.includes(styles.held) && !isWalking) tilt = -0.32;
    else if (tilt === 0 && now.isSipping) tilt = -0.25;
    const wander = getIdleTurn(now, styles);
    // Two sines of different speeds make the glances irregular, and their product keeps them
    // within 0.18 radians.
    const glance = isAtTablet ? Math.sin(0.37 * time) * Math.sin(0.23 * time) * 0.18 : 0;
    const sway = isWalking ? 0 : Math.sin(1.1 * time) * 0.04;
    const groove = emote === 'dance' ? Math.sin(4 * time) * 0.12 : 0;
    bend(head, neck.turn, nod + tilt + look.pitch, shake + wander + glance + look.yaw, sway + groove);
  }

  const getArm = ({ upperArm, lowerArm, hand }: typeof left) => ({
    upperArm: upperArm.node,
    lowerArm: lowerArm.node,
    hand,
  });
  const hold = createHold({
    body: object,
    left: getArm(left),
    right: getArm(right),
    armReach: rig.armReach,
    front: rig.front,
    handSize,
    held: styles.held,
    hasTablet: styles.tablet,
  });

  /** Keeps soles level on the floor, and lets lifted feet hang a little. */
  function turnFoot({ foot, lowerLeg, depth, step, seated }: typeof left): void {
    if (!foot) return;
    const isHanging = now.pose === 'sit' && (styles.sit === 'Upright' || styles.sit === 'Lean back');
    if (now.pose === 'walk' || (isHanging && !seated.areStretched)) {
      // Starts from the hips' turn, so the bend of the knee doesn't tip the sole. The shin is
      // still passed as the parent, because the foot hangs from it.
      bend(foot, hips.turn, -(isHanging ? seated : step).toes, 0, 0, lowerLeg.turn);
      return;
    }
    const isLoose = now.pose === 'sit' && (styles.sit === 'Cross-legged' || seated.areStretched);
    // 0 for the lower foot, and 1 once an ankle is a tenth of the hip height above the other. With
    // hips at 0.9, an ankle 0.045 higher gives 0.5, so the foot follows 30% of the shin's turn.
    const lifted = Math.min(1, (Math.max(left.depth, right.depth) - depth) / (0.1 * rig.hipY));
    foot.turn.copy(hips.turn).slerp(lowerLeg.turn, isLoose ? 1 : 0.6 * lifted);
    apply(foot, lowerLeg.turn);
  }

  const change = createPoseChange(
    nodes.filter(node => node instanceof Bone),
    pivot,
  );
  const getLeg = ({ upperLeg, lowerLeg, foot }: typeof left) => ({
    upper: upperLeg.node,
    lower: lowerLeg.node,
    foot: foot?.node ?? lowerLeg.node,
  });
  const hem = createHem({
    find: (side, hinge) => nodes.find(({ name }) => name === `J_Bip_${side}_${hinge}`),
    left: getLeg(left),
    right: getLeg(right),
  });
  const sweepTails = createTails({
    back: rig.back,
    tails: nodes.filter(({ name }) => /^J_Bip_._Tail$/.test(name)),
  });

  function animate(pose: CharacterPose, step: number, pace = WALKING_PACE): void {
    moment.advance(pose, step);
    change.detectChange(pose, now.emote, step, seatHeight);
    blinking.update(step);
    // Cleared in every frame, or the last stride would keep swaying the body after walking ends.
    now.stride = 0;
    if (pose === 'walk') {
      walk.advance(step, pace);
      now.stride = walk.stride();
      for (const side of sides) walk.bend(side.step, side.isLeft);
    }

    pivot.rotation.y = Math.PI + getEmoteTurn(now);
    bend(hips, rotation.identity(), 0, 0.06 * now.stride, 0);
    bend(spine, hips.turn, getLean(now, styles), 0, 0);
    const breath = Math.sin(1.8 * now.time);
    if (chest !== spine) bend(chest, spine.turn, 0.015 * breath, 0, 0);
    if (neck !== chest) bend(neck, chest.turn, 0, 0, 0);
    // Keep the head upright until the worn items have been fitted to it.
    if (clothes) turnHead();
    else bend(head, neck.turn, 0, 0, 0);
    for (const side of sides) {
      aimArm(aim, now, styles, side);
      point(side.upperArm, chest.turn, aim.upper);
      point(side.lowerArm, side.upperArm.turn, aim.lower);
      aimLeg(aim, now, styles, side);
      // Must come before `point`, which overwrites both directions. A thigh of 0.42 straight down
      // with a level shin gives a depth of 0.42.
      side.depth = -rig.thigh * aim.upper.normalize().y - rig.shin * aim.lower.normalize().y;
      point(side.upperLeg, hips.turn, aim.upper);
      point(side.lowerLeg, side.upperLeg.turn, aim.lower);
    }
    for (const side of sides) turnFoot(side);
    pivot.position.y = rise();
    hold(now.time, now.emote !== null);
    change.blend(step);
    const isLying = pose === 'idle' && isOnBack(object);
    hem(step, pose === 'sit', isLying);
    clothes?.lie(isLying);
    sweepTails(now.time, step, now.stride, isLying);
  }

  // `dress` needs this frame: it sets `pivot.position.y`, which goes into `topHeight`. `clothes`
  // is still null here, which keeps the head upright.
  animate('idle', 0);
  const worn = dress({
    root: object,
    head: head.node,
    chest: chest.node,
    hand: getPalm(right.hand),
    handSize,
    topHeight: rig.height + pivot.position.y,
  });
  clothes = worn;
  // Start at a random time, so that people who arrive together don't move in step.
  now.time = 10 * Math.random();
  return {
    object,
    labelOffset: rig.height - USUAL_HEIGHT,
    animate,
    emote: moment.emote,
    // Only stores the angles. They are added to the other head motions in the next frame.
    turnHead(yaw, pitch) {
      look.yaw = yaw;
      look.pitch = pitch;
    },
    getHeadTop: worn.getHeadTop,
    backDepth: rig.back,
    setSeat(height) {
      seatHeight = height;
      for (const side of sides) side.seated = getSeatedLegs(height);
    },
    // The model's own geometries and materials aren't disposed of here. `prepareFittedAvatar` does
    // that for its joined meshes after calling this.
    dispose() {
      blinking.open();
      worn.undress();
      for (const node of nodes) if (node instanceof SkinnedMesh) node.skeleton.dispose();
      object.clear();
    },
  };
}
