import { AnimationMixer, Box3, Group, LoopOnce, type Object3D, Quaternion, Vector3 } from 'three';
import type { EmoteId } from '#contract/loungeHub.ts';
import type { CharacterAppearance } from '#contract/people/character.ts';
import { CLASSIC_FRAMES } from '#rules/appearance/models.ts';
import { aimHoldingArm, isSipping, type MotionStyles, namedStyles, READ } from '../avatars/limbPoses.ts';
import { type CharacterBody, type CharacterPose, EMOTE_DURATIONS, isEmoteId } from '../kit/characterBody.ts';
import type { Dress } from '../kit/dress.ts';
import { createHold, handSizeFor } from '../kit/holding.ts';
import { aimBone, boneDirection, setWorldPlace, setWorldRotation } from '../kit/turnBones.ts';
import { assembleClassic, type ClassicModels } from './classicParts.ts';

/** How far the body comes down to sit. */
const SEAT = { masculine: -0.78, feminine: -0.87 } as const;
const FADE_SECONDS = 0.2;
/** How far the thickest top reaches before the shoulders. */
const FRONT = 0.18;

/** These take the arms along. */
const GESTURES: readonly EmoteId[] = ['wave', 'cheer', 'dance'];

/** What is turned on top of the clips, and put back before the next frame. */
const TURNED_BONES = ['Head', 'UpperLegL', 'UpperLegR', 'LowerLegL', 'LowerLegR', 'FootL', 'FootR'];
const ARM_BONES = ['UpperArmL', 'UpperArmR', 'LowerArmL', 'LowerArmR', 'WristL', 'WristR'];

const DOWN = new Vector3(0, -1, 0);

interface ClassicOptions {
  readonly models: ClassicModels;
  readonly appearance: CharacterAppearance;
  readonly styles: MotionStyles;
  readonly dress: Dress;
}

/** A figure put together from parts, which moves by the clips of its skeleton and by what is turned on top of them. */
export function buildClassicCharacter({
  models,
  appearance,
  styles: given,
  dress,
}: ClassicOptions): CharacterBody {
  const styles = namedStyles(given);
  const figure = assembleClassic(models, appearance);
  const { model, bone } = figure;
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
  const topHeight = new Box3().setFromObject(model, true).max.y;
  const shoulderSpan = 2 * bone('UpperArmL').getWorldPosition(new Vector3()).x;
  const armReach = [left.lowerArm, left.wrist].reduce((sum, { position }) => sum + position.length(), 0);
  const handSize = handSizeFor(styles.held, { height: topHeight, shoulderSpan, armReach });

  const turned = [...TURNED_BONES, ...(styles.held === 'None' ? [] : ARM_BONES)].map(name => {
    const node = bone(name);
    return { node, rotation: node.quaternion.clone(), position: node.position.clone() };
  });

  let clock = 0;
  let emote: EmoteId | null = null;
  let emoteLeft = 0;
  const look = { yaw: 0, pitch: 0 };

  const facing = new Quaternion();
  const rotation = new Quaternion();
  const aim = new Vector3();
  const axis = new Vector3();
  const reach = new Vector3();
  const place = new Vector3();
  const held = { upper: new Vector3(), lower: new Vector3() };
  let now: CharacterPose = 'idle';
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

  function foldLeg({ upperLeg, lowerLeg, foot, soleTurn }: typeof left, isSitting: boolean): void {
    reachAlong(lowerLeg, foot, DOWN);
    if (isSitting) aimAt(upperLeg, 0, 0, 1);
    else aimAt(upperLeg, 0, -0.7, 0.7);
    aimBone(lowerLeg, DOWN);
    setWorldPlace(foot, lowerLeg.getWorldPosition(place).add(reach));
    setWorldRotation(foot, rotation.copy(facing).multiply(soleTurn));
  }

  function danceArm({ out, upperArm, lowerArm }: typeof left): void {
    const swing = Math.sin(8 * clock + (out > 0 ? 0 : Math.PI));
    aimAt(upperArm, 0.6 * out, -0.45 + 0.3 * swing, 0.35);
    aimAt(lowerArm, 0.1 * out, 0.55 + 0.4 * swing, 0.8);
  }

  /** What is held is held the same way by everybody, but these directions are those of somebody who looks along -z. */
  function holdingArm({ out, upperArm, lowerArm }: typeof left): void {
    if (
      !aimHoldingArm(held, { pose: now, isSipping: isSipping(styles.held, clock) }, styles, {
        isLeft: out > 0,
        out: -out,
      })
    )
      return;
    aimAt(upperArm, -held.upper.x, held.upper.y, -held.upper.z);
    aimAt(lowerArm, -held.lower.x, held.lower.y, -held.lower.z);
  }

  function rise(pose: CharacterPose): number {
    if (pose === 'sit') return SEAT[appearance.body];
    switch (emote) {
      case 'jump':
        return Math.sin((1 - emoteLeft / EMOTE_DURATIONS.jump) * Math.PI) * 0.4;
      case 'crouch':
        return -0.3;
      case 'cheer':
        return Math.abs(Math.sin(9 * clock)) * 0.12;
      case 'dance':
        return Math.abs(Math.sin(8 * clock)) * 0.06;
      default:
        return 0;
    }
  }

  function turnOfBody(): number {
    if (emote === 'spin') return 2 * Math.PI * (1 - emoteLeft / EMOTE_DURATIONS.spin);
    return emote === 'dance' ? Math.sin(8 * clock) * 0.35 : 0;
  }

  function playClips(pose: CharacterPose, step: number): void {
    const isWaving = emote === 'wave' || emote === 'cheer';
    const next = isWaving ? actions.wave : pose === 'walk' ? actions.walk : actions.idle;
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
      head.rotateX(0.25 + Math.sin(0.6 * clock) * 0.04);
      head.rotateY(Math.sin(0.37 * clock) * Math.sin(0.23 * clock) * 0.18);
    } else if (READ.includes(styles.held) && now !== 'walk') head.rotateX(0.25);
    if (emote === 'yes') head.rotateX(Math.sin(12 * clock) * 0.22);
    if (emote === 'no') head.rotateY(Math.sin(12 * clock) * 0.35);
    head.rotateY(look.yaw);
    head.rotateX(-look.pitch);
  }

  function animate(pose: CharacterPose, step: number): void {
    clock += step;
    emoteLeft = Math.max(0, emoteLeft - step);
    if (emoteLeft === 0) emote = null;
    playClips(pose, step);
    model.position.y = rise(pose);
    model.rotation.y = turnOfBody();

    object.getWorldQuaternion(facing);
    if (pose === 'sit' || emote === 'crouch') {
      foldLeg(left, pose === 'sit');
      foldLeg(right, pose === 'sit');
    }
    if (emote === 'dance') {
      model.getWorldQuaternion(facing);
      danceArm(left);
      danceArm(right);
    }
    now = pose;
    const isGesturing = emote !== null && GESTURES.includes(emote);
    if (!isGesturing) {
      object.getWorldQuaternion(facing);
      holdingArm(right);
      holdingArm(left);
    }
    hold(clock, isGesturing);
    turnHead();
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
      emote = name;
      emoteLeft = name === 'wave' ? actions.wave.getClip().duration : EMOTE_DURATIONS[name];
      if (name === 'wave' || name === 'cheer') actions.wave.reset();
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
