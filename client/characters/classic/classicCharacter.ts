import { AnimationMixer, Group, LoopOnce, type Object3D, Quaternion, Vector3 } from 'three';
import type { EmoteId } from '#contract/loungeHub.ts';
import type { CharacterAppearance } from '#contract/people/character.ts';
import { meshesIn } from '#scene/models.ts';
import { CLASSIC_FRAMES } from '../accessories/attachFrames.ts';
import type { Dress } from '../accessories/dress.ts';
import { createBlinking } from '../body/blinking.ts';
import { type CharacterBody, type CharacterPose, EMOTE_DURATIONS, isEmoteId } from '../body/characterBody.ts';
import { createHold, handSizeFor } from '../body/holding.ts';
import {
  aimArm,
  aimHoldingArm,
  isSipping,
  type MotionStyles,
  namedStyles,
  READ,
  standingStill,
} from '../body/limbPoses.ts';
import { createPoseChange } from '../body/poseChange.ts';
import { aimBone, boneDirection, setWorldPlace, setWorldRotation } from '../body/turnBones.ts';
import { assembleClassic, type ClassicModels } from './classicParts.ts';

/** How far the body comes down to sit. */
const SEAT = { masculine: -0.78, feminine: -0.87 } as const;
/** How steeply forearms rise to a lap: these hips are not equally high. */
const LAP = { masculine: -0.05, feminine: 0.5 } as const;
const FADE_SECONDS = 0.2;
/** How far the thickest top reaches before the shoulders. */
const FRONT = 0.18;

/** These throw the arms about; a wave has a clip of its own. */
const GESTURES: readonly EmoteId[] = ['cheer', 'dance', 'jump'];

/** What is turned on top of the clips, and put back before the next frame. */
const TURNED_BONES = [
  'Head',
  ...['UpperLeg', 'LowerLeg', 'Foot', 'UpperArm', 'LowerArm', 'Wrist'].flatMap(bone => [
    `${bone}L`,
    `${bone}R`,
  ]),
];

/** Where thighs and shins point. */
const fold = (thigh: readonly [y: number, z: number], shin: readonly [y: number, z: number]) => ({
  thigh: new Vector3(0, ...thigh).normalize(),
  shin: new Vector3(0, ...shin).normalize(),
});
const SEATED = fold([0, 1], [-1, 0]);
const CROUCHED = fold([-0.45, 0.9], [-1, -0.5]);

type ClassicOptions = {
  readonly models: ClassicModels;
  readonly appearance: CharacterAppearance;
  readonly styles: MotionStyles;
  readonly dress: Dress;
};

/** A figure put together from parts, which moves by the clips of its skeleton and by what is turned on top of them. */
export function buildClassicCharacter({
  models,
  appearance,
  styles: given,
  dress,
}: ClassicOptions): CharacterBody {
  const styles = namedStyles(given);
  const figure = assembleClassic(models, appearance);
  const { model, bone, height: topHeight } = figure;
  const limb = (side: 'L' | 'R') => ({
    out: side === 'L' ? 1 : -1,
    upperArm: bone(`UpperArm${side}`),
    lowerArm: bone(`LowerArm${side}`),
    wrist: bone(`Wrist${side}`),
    upperLeg: bone(`UpperLeg${side}`),
    lowerLeg: bone(`LowerLeg${side}`),
    foot: bone(`Foot${side}`),
    soleTurn: bone(`Foot${side}`).getWorldQuaternion(new Quaternion()),
  });
  const left = limb('L');
  const right = limb('R');
  const head = bone('Head');

  const object = new Group();
  object.add(model);
  const mixer = new AnimationMixer(model);
  const action = (name: string) => {
    const clip = figure.clips.find(candidate => candidate.name === name);
    if (!clip) throw new Error(`Missing character clip: ${name}`);
    return mixer.clipAction(clip);
  };
  const actions = { idle: action('Idle').play(), walk: action('Walk'), wave: action('Wave') };
  actions.wave.setLoop(LoopOnce, 1);
  // Without this the arms would drop to their first pose while the wave fades out.
  actions.wave.clampWhenFinished = true;
  let playing = actions.idle;
  mixer.update(0);
  const shoulderSpan = 2 * bone('UpperArmL').getWorldPosition(new Vector3()).x;
  const armReach = [left.lowerArm, left.wrist].reduce((sum, { position }) => sum + position.length(), 0);
  const handSize = handSizeFor(styles.held, { height: topHeight, shoulderSpan, armReach });

  const turned = TURNED_BONES.map(name => {
    const node = bone(name);
    return { node, rotation: node.quaternion.clone(), position: node.position.clone() };
  });

  let emoteLeft = 0;
  const look = { yaw: 0, pitch: 0 };

  const facing = new Quaternion();
  const rotation = new Quaternion();
  const aim = new Vector3();
  const axis = new Vector3();
  const reach = new Vector3();
  const place = new Vector3();
  const arm = { upper: new Vector3(), lower: new Vector3() };
  const now = standingStill();
  const blinking = createBlinking(
    meshesIn(model).flatMap(({ morphTargetInfluences: influences }) =>
      influences ? [{ influences, morph: 0, weight: 1 }] : [],
    ),
  );
  const change = createPoseChange(
    turned.map(({ node }) => node),
    model,
  );
  const armOf = ({ upperArm, lowerArm, wrist }: typeof left) => ({ upperArm, lowerArm, hand: wrist });
  const hold = createHold({
    body: object,
    left: armOf(left),
    right: armOf(right),
    armReach,
    front: FRONT,
    handSize,
    held: styles.held,
    hasTablet: styles.tablet,
  });

  /** Aims a bone along a direction as the character sees it. */
  const aimAt = (node: Object3D, x: number, y: number, z: number) =>
    aimBone(node, aim.set(x, y, z).normalize().applyQuaternion(facing));

  /** From a joint to the next one, as it will be once the first bone points along `direction`. */
  function reachAlong(joint: Object3D, next: Object3D, direction: Vector3): Vector3 {
    next.getWorldPosition(reach).sub(joint.getWorldPosition(place));
    return reach.applyQuaternion(rotation.setFromUnitVectors(boneDirection(joint, axis), direction));
  }

  /** Bends a leg; the sole stays level. */
  function foldLeg(
    { upperLeg, lowerLeg, foot, soleTurn }: typeof left,
    { thigh, shin }: typeof SEATED,
  ): void {
    aimBone(upperLeg, aim.copy(thigh).applyQuaternion(facing));
    aim.copy(shin).applyQuaternion(facing);
    reachAlong(lowerLeg, foot, aim);
    aimBone(lowerLeg, aim);
    setWorldPlace(foot, lowerLeg.getWorldPosition(place).add(reach));
    setWorldRotation(foot, rotation.copy(facing).multiply(soleTurn));
  }

  /** Everybody gestures and holds things the same way, but those directions are of somebody who looks along -z. */
  function poseArm({ out, upperArm, lowerArm }: typeof left): void {
    const { emote } = now;
    const side = { isLeft: out > 0, out: -out };
    if (emote !== null && GESTURES.includes(emote)) aimArm(arm, now, styles, side);
    else if (emote === 'wave' && out < 0) return;
    else if (!aimHoldingArm(arm, now, styles, side)) {
      if (now.pose !== 'sit') return;
      // Hands lie on the lap.
      arm.upper.set(0.2 * side.out, -1, -0.2);
      arm.lower.set(-0.1 * side.out, LAP[appearance.body], -1);
    }
    aimAt(upperArm, -arm.upper.x, arm.upper.y, -arm.upper.z);
    aimAt(lowerArm, -arm.lower.x, arm.lower.y, -arm.lower.z);
  }

  const crouchDepth =
    left.lowerLeg.position.length() * (1 + CROUCHED.thigh.y) +
    left.foot.position.length() * (1 + CROUCHED.shin.y);

  function rise(): number {
    if (now.pose === 'sit') return SEAT[appearance.body];
    switch (now.emote) {
      case 'jump':
        return now.jump * 0.4;
      case 'crouch':
        return -crouchDepth;
      case 'cheer':
        return Math.abs(Math.sin(9 * now.time)) * 0.12;
      case 'dance':
        return Math.abs(Math.sin(8 * now.time)) * 0.06;
      default:
        return 0;
    }
  }

  function turnOfBody(): number {
    if (now.emote === 'spin') return 2 * Math.PI * (1 - emoteLeft / EMOTE_DURATIONS.spin);
    return now.emote === 'dance' ? Math.sin(8 * now.time) * 0.35 : 0;
  }

  function playClips(pose: CharacterPose, step: number): void {
    const next = now.emote === 'wave' ? actions.wave : pose === 'walk' ? actions.walk : actions.idle;
    if (next !== playing) {
      next.reset().play().crossFadeFrom(playing, FADE_SECONDS, false);
      playing = next;
    }
    // The mixer writes only what changes: it must find its own pose, not what was turned on top of it.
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
    if (styles.tablet) {
      head.rotateX(0.25 + Math.sin(0.6 * now.time) * 0.04);
      head.rotateY(Math.sin(0.37 * now.time) * Math.sin(0.23 * now.time) * 0.18);
    } else if (READ.includes(styles.held) && now.pose !== 'walk') head.rotateX(0.25);
    if (now.emote === 'yes') head.rotateX(Math.sin(12 * now.time) * 0.22);
    if (now.emote === 'no') head.rotateY(Math.sin(12 * now.time) * 0.35);
    head.rotateY(look.yaw);
    head.rotateX(-look.pitch);
  }

  function animate(pose: CharacterPose, step: number): void {
    now.time += step;
    emoteLeft = Math.max(0, emoteLeft - step);
    if (emoteLeft === 0) now.emote = null;
    const { emote } = now;
    change.note(pose, emote, step);
    now.pose = pose;
    now.jump = emote === 'jump' ? Math.sin((1 - emoteLeft / EMOTE_DURATIONS.jump) * Math.PI) : 0;
    now.isSipping = isSipping(styles.held, now.time);
    blinking.update(step);
    playClips(pose, step);
    model.position.y = rise();
    model.rotation.y = turnOfBody();

    object.getWorldQuaternion(facing);
    if (pose === 'sit' || emote === 'crouch') {
      const fold = pose === 'sit' ? SEATED : CROUCHED;
      foldLeg(left, fold);
      foldLeg(right, fold);
    }
    model.getWorldQuaternion(facing);
    poseArm(right);
    poseArm(left);
    hold(now.time, emote === 'wave' || (emote !== null && GESTURES.includes(emote)));
    turnHead();
    change.soften(step);
  }

  animate('idle', 0);
  const undress = dress({
    root: object,
    head,
    chest: bone('Chest'),
    hand: right.wrist,
    handSize,
    topHeight,
    frames: CLASSIC_FRAMES,
  });
  return {
    object,
    animate,
    emote(name) {
      if (!isEmoteId(name)) return false;
      now.emote = name;
      emoteLeft = name === 'wave' ? actions.wave.getClip().duration : EMOTE_DURATIONS[name];
      if (name === 'wave') actions.wave.reset();
      return true;
    },
    look(yaw, pitch) {
      look.yaw = yaw;
      look.pitch = pitch;
    },
    dispose() {
      undress();
      mixer.stopAllAction();
      mixer.uncacheRoot(model);
      figure.dispose();
      object.clear();
    },
  };
}
