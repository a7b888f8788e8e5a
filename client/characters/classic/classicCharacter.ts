import { AnimationMixer, Group, LoopOnce, type Object3D, Quaternion, Vector3 } from 'three';
import type { EmoteId } from '#contract/loungeHub.ts';
import type { CharacterAppearance } from '#contract/people/character.ts';
import { getMeshes } from '#scene/models.ts';
import { CLASSIC_FRAMES } from '../accessories/attachFrames.ts';
import type { Dress } from '../accessories/dress.ts';
import type { BaseModels } from '../body/baseModels.ts';
import type { CharacterBody, CharacterPose } from '../body/characterBody.ts';
import { createHem } from '../body/hanging/hem.ts';
import { createBlinking } from '../body/motion/blinking.ts';
import { createHold, getHandSize } from '../body/motion/holding.ts';
import { aimArm, aimHoldingArm, aimLeg, getShinAngle } from '../body/motion/limbPoses.ts';
import { isOnBack } from '../body/motion/lying.ts';
import { createMoment } from '../body/motion/moment.ts';
import { getGait, getNamedStyles, type MotionStyles, USUAL_HIPS } from '../body/motion/motionStyles.ts';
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
import { aimBone, setWorldRotation } from '../body/motion/turnBones.ts';
import { WALKING_PACE } from '../body/motion/walking.ts';
import { assembleClassic } from './classicParts.ts';

/** How steeply forearms rise to the lap. The hips of the two bodies aren't at the same height. */
const LAP = { masculine: -0.05, feminine: 0.5 } as const;
const FADE_SECONDS = 0.2;
/** Below this speed, in metres per second, the feet are brought together: the walking clip only has long steps. */
const STOPPING = 0.6;
/** How far the thickest top reaches in front of the shoulders, and behind them. In metres. */
const FRONT = 0.18;
const BACK = 0.162;

/** Emotes that move both arms in code. Waving has its own clip. */
const GESTURES: readonly EmoteId[] = ['cheer', 'dance', 'jump'];

/** Bones that are turned on top of the clips, and put back before the next frame. */
const TURNED_BONES = [
  'Spine',
  'Head',
  ...['UpperLeg', 'LowerLeg', 'Foot', 'UpperArm', 'LowerArm', 'Wrist'].flatMap(bone => [
    `${bone}L`,
    `${bone}R`,
  ]),
];

/** The styles that the clips were made for. */
const USUAL = getNamedStyles({ walk: 0, idle: 0, sit: 0, held: 0, tablet: false });

const ACROSS = new Vector3(1, 0, 0);

type ClassicOptions = {
  readonly models: BaseModels;
  readonly appearance: CharacterAppearance;
  readonly styles: MotionStyles;
  readonly dress: Dress;
};

/** Builds a character from parts. The clips of its skeleton move it, and some bones are turned on top of them. */
export function buildClassicCharacter({
  models,
  appearance,
  styles: given,
  dress,
}: ClassicOptions): CharacterBody {
  const styles = getNamedStyles(given);
  const parts = assembleClassic(models, appearance);
  const { model, bone, height: topHeight } = parts;
  const hips = bone('UpperLegL').getWorldPosition(new Vector3()).y;
  const leg = { thigh: bone('LowerLegL').position.length(), shin: bone('FootL').position.length() };
  const getSeatedLegs = (height: number) =>
    seatedLegs({ ...leg, ankle: hips - leg.thigh - leg.shin }, height, getShinAngle(styles));
  const limb = (side: 'L' | 'R') => ({
    isLeft: side === 'L',
    /** Sign of x on this side, for a body that faces -z. */
    out: side === 'L' ? -1 : 1,
    upperArm: bone(`UpperArm${side}`),
    lowerArm: bone(`LowerArm${side}`),
    wrist: bone(`Wrist${side}`),
    upperLeg: bone(`UpperLeg${side}`),
    lowerLeg: bone(`LowerLeg${side}`),
    foot: bone(`Foot${side}`),
    soleTurn: bone(`Foot${side}`).getWorldQuaternion(new Quaternion()),
    step: { thigh: 0, shin: 0, toes: 0 },
    seated: getSeatedLegs(USUAL_SEAT),
    toLap: { x: -0.1, y: LAP[appearance.body], z: 1 },
  });
  const left = limb('L');
  const right = limb('R');
  const head = bone('Head');
  const spine = bone('Spine');

  const object = new Group();
  object.add(model);
  const mixer = new AnimationMixer(model);
  const action = (name: string) => {
    const clip = parts.clips.find(candidate => candidate.name === name);
    if (!clip) throw new Error(`Missing character clip: ${name}`);
    return mixer.clipAction(clip);
  };
  const actions = { idle: action('Idle').play(), walk: action('Walk'), wave: action('Wave') };
  const usual = getGait(USUAL.walk, USUAL_HIPS);
  const gait = getGait(styles.walk, USUAL_HIPS);
  // Apply only part of a style's change in speed, or the feet would slide.
  const quickness = Math.sqrt(gait.stride / usual.stride);
  const bounce = Math.max(0, gait.bounce - usual.bounce);
  actions.wave.setLoop(LoopOnce, 1);
  // Keeps the arms in the last pose of the wave while it fades out.
  actions.wave.clampWhenFinished = true;
  let playing = actions.idle;
  mixer.update(0);
  const shoulderSpan = 2 * bone('UpperArmL').getWorldPosition(new Vector3()).x;
  const armReach = [left.lowerArm, left.wrist].reduce((sum, { position }) => sum + position.length(), 0);
  const handSize = getHandSize(styles.held, { height: topHeight, shoulderSpan, armReach });

  const turned = TURNED_BONES.map(name => {
    const node = bone(name);
    return { node, rotation: node.quaternion.clone(), position: node.position.clone() };
  });

  let seatHeight = USUAL_SEAT;
  let clothes: ReturnType<Dress> | null = null;
  const look = { yaw: 0, pitch: 0 };

  const facing = new Quaternion();
  const rotation = new Quaternion();
  const aim = new Vector3();
  const aimed = { upper: new Vector3(), lower: new Vector3() };
  const moment = createMoment(styles.held, { wave: actions.wave.getClip().duration });
  const { now } = moment;
  const blinking = createBlinking(
    getMeshes(model).flatMap(({ morphTargetInfluences: influences }) =>
      influences ? [{ influences, morph: 0, weight: 1 }] : [],
    ),
  );
  const change = createPoseChange(
    turned.map(({ node }) => node),
    model,
  );
  const getLeg = ({ upperLeg, lowerLeg, foot }: typeof left) => ({ upper: upperLeg, lower: lowerLeg, foot });
  const hem = createHem({
    find: (side, hinge) => bone(`${hinge}${side}`),
    left: getLeg(left),
    right: getLeg(right),
  });
  const getArm = ({ upperArm, lowerArm, wrist }: typeof left) => ({ upperArm, lowerArm, hand: wrist });
  const hold = createHold({
    body: object,
    left: getArm(left),
    right: getArm(right),
    armReach,
    front: FRONT,
    handSize,
    held: styles.held,
    hasTablet: styles.tablet,
  });

  /** Aims a bone in a direction relative to the character. */
  const aimAt = (node: Object3D, x: number, y: number, z: number) =>
    aimBone(node, aim.set(x, y, z).normalize().applyQuaternion(facing));

  /** Points two bones in the aimed directions. These are meant for a body that faces -z, so turn them around. */
  function pointLimb(upper: Object3D, lower: Object3D): void {
    aimAt(upper, -aimed.upper.x, aimed.upper.y, -aimed.upper.z);
    aimAt(lower, -aimed.lower.x, aimed.lower.y, -aimed.lower.z);
  }

  function poseLeg(limb: typeof left): void {
    aimLeg(aimed, now, styles, limb);
    pointLimb(limb.upperLeg, limb.lowerLeg);
    const isLoose = now.pose === 'sit' && (styles.sit === 'Cross-legged' || limb.seated.areStretched);
    if (isLoose) return;
    const isHanging = now.pose === 'sit' && styles.sit !== 'Hug knees';
    rotation.setFromAxisAngle(ACROSS, isHanging ? limb.seated.toes : 0).premultiply(facing);
    setWorldRotation(limb.foot, rotation.multiply(limb.soleTurn));
  }

  const isGesturing = () => now.emote !== null && GESTURES.includes(now.emote);

  function poseArm(limb: typeof left): void {
    const { emote, pose } = now;
    if (isGesturing()) aimArm(aimed, now, styles, limb);
    else if (emote === 'wave' && !limb.isLeft) return;
    else if (aimHoldingArm(aimed, now, styles, limb)) {
      // `aimHoldingArm` has already aimed the arm.
    } else if (pose === 'sit') aimArm(aimed, now, styles, limb);
    else return;
    pointLimb(limb.upperArm, limb.lowerArm);
  }

  function rise(): number {
    if (now.pose === 'sit') return HIPS_OVER_SEAT - hips;
    if (now.emote === 'crouch') return 0.447 * -leg.thigh - 0.106 * leg.shin - 0.106 * leg.thigh;
    if (isGesturing()) return getEmoteLift(now);
    return now.pose === 'walk' ? bounce * Math.abs(Math.sin(getWalkAngle())) : getIdleBob(now, styles);
  }
  const getWalkAngle = () => (2 * Math.PI * actions.walk.time) / actions.walk.getClip().duration;

  function playClips(isWalking: boolean, step: number): void {
    const next = now.emote === 'wave' ? actions.wave : isWalking ? actions.walk : actions.idle;
    if (next !== playing) {
      next.reset().play().crossFadeFrom(playing, FADE_SECONDS, false);
      playing = next;
    }
    // Restore the mixer's own pose first: it only writes values that change, and would keep the turns of the last frame.
    for (const { node, rotation: own, position } of turned) {
      node.quaternion.copy(own);
      node.position.copy(position);
    }
    mixer.update(step);
    for (const { node, rotation: own, position } of turned) {
      own.copy(node.quaternion);
      position.copy(node.position);
    }
  }

  function turnHead(): void {
    const { time, pose, emote } = now;
    let down = -getIdleTilt(now, styles);
    let aside = getIdleTurn(now, styles) + look.yaw;
    if (styles.tablet) {
      down = 0.25 + Math.sin(0.6 * time) * 0.04;
      aside += Math.sin(0.37 * time) * Math.sin(0.23 * time) * 0.18;
    } else if (down === 0 && WATCHED_ITEMS.includes(styles.held) && pose !== 'walk') down = 0.25;
    if (emote === 'yes') down += Math.sin(12 * time) * 0.22;
    if (emote === 'no') aside += Math.sin(12 * time) * 0.35;
    // Turn the head sideways before bending it. Otherwise a head bent over a book would tip to the side.
    head.rotateY(aside);
    head.rotateX(down - look.pitch);
  }

  function animate(pose: CharacterPose, step: number, pace = WALKING_PACE): void {
    moment.advance(pose, step);
    const { emote } = now;
    change.detectChange(pose, emote, step, seatHeight);
    now.stride = pose === 'walk' ? Math.cos(getWalkAngle()) : 0;
    blinking.update(step);
    actions.walk.timeScale = (quickness * pace) / WALKING_PACE;
    playClips(pose === 'walk' && pace > STOPPING, step);
    model.position.y = rise();
    model.rotation.y = getEmoteTurn(now);

    // The walking clip already contains the usual lean.
    spine.rotateX(getLean(now, USUAL) - getLean(now, styles));
    object.getWorldQuaternion(facing);
    if (pose === 'sit' || emote === 'crouch') {
      poseLeg(left);
      poseLeg(right);
    }
    model.getWorldQuaternion(facing);
    poseArm(right);
    poseArm(left);
    hold(now.time, emote === 'wave' || isGesturing());
    // Keep the head upright until the worn items have been fitted to it.
    if (clothes) turnHead();
    change.blend(step);
    const isLying = pose === 'idle' && isOnBack(object);
    hem(step, pose === 'sit', isLying);
    clothes?.lie(isLying);
  }

  animate('idle', 0);
  const worn = dress({
    root: object,
    head,
    chest: bone('Chest'),
    hand: right.wrist,
    handSize,
    topHeight,
    frames: CLASSIC_FRAMES,
  });
  clothes = worn;
  return {
    object,
    animate,
    emote(name) {
      if (name === 'wave') actions.wave.reset();
      return moment.emote(name);
    },
    turnHead(yaw, pitch) {
      look.yaw = yaw;
      look.pitch = pitch;
    },
    getHeadTop: worn.getHeadTop,
    backDepth: BACK,
    setSeat(height) {
      seatHeight = height;
      left.seated = right.seated = getSeatedLegs(height);
    },
    dispose() {
      worn.undress();
      mixer.stopAllAction();
      mixer.uncacheRoot(model);
      parts.dispose();
      object.clear();
    },
  };
}
