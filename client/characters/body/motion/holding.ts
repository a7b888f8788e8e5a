import { MathUtils, type Object3D, Quaternion, Vector3 } from 'three';
import { setWorldRotation } from './turnBones.ts';

type HoldingArm = {
  readonly upperArm: Object3D;
  readonly lowerArm: Object3D;
  readonly hand: Object3D;
};

/** Long hands have a node with this name at the point where they hold things. Others hold things at the wrist. */
export const PALM_NAME = 'Palm';
export const getPalm = (hand: Object3D): Object3D =>
  hand.children.find(({ name }) => name === PALM_NAME) ?? hand;

type Holder = {
  /** The root node of the body, which stands on the floor and faces +z. All lengths are in its units. */
  readonly body: Object3D;
  readonly left: HoldingArm;
  readonly right: HoldingArm;
  readonly armReach: number;
  /** How far the belly is in front of the shoulders. */
  readonly front: number;
  readonly handSize: number;
  readonly held: string;
  readonly hasTablet: boolean;
};

/** How far apart the hands hold an item, and how much higher the left one is, in hand sizes. */
const HOLD_GRIPS: Readonly<Record<string, { readonly spacing: number; readonly lift: number }>> = {
  Book: { spacing: 2.6, lift: 0 },
  Controller: { spacing: 1.8, lift: 0 },
  Plushie: { spacing: 1.8, lift: 0 },
  Guitar: { spacing: 2.4, lift: 1.6 },
};
/** Items that stay upright whatever the arm does. */
const UPRIGHT = ['Mug', 'Lantern', 'Umbrella', 'Balloon', 'Flower'];

/**
 * Returns the hand size that held items are scaled to. Items for both hands are larger for people with short arms, so
 * that both hands reach them.
 */
export function getHandSize(
  held: string,
  {
    height,
    shoulderSpan,
    armReach,
  }: { readonly height: number; readonly shoulderSpan: number; readonly armReach: number },
): number {
  const grip = HOLD_GRIPS[held];
  const usual = height * (grip?.lift === 0 ? 0.055 : 0.045);
  return grip ? Math.max(usual, (shoulderSpan - 0.9 * armReach) / grip.spacing) : usual;
}

/** Keeps the hands on what they hold. Call the returned function in each frame, after posing the arms. */
export function createHold({ body, left, right, armReach, front, handSize, held, hasTablet }: Holder) {
  const grip = HOLD_GRIPS[held];
  const hands = grip ? [left.hand, right.hand] : UPRIGHT.includes(held) ? [right.hand] : [];
  /** Rotation of each hand around its item, relative to the body. */
  const grasps: Quaternion[] = [];

  const rotation = new Quaternion();
  const inverse = new Quaternion();
  const middle = new Vector3();
  const target = new Vector3();
  const shoulder = new Vector3();
  const elbow = new Vector3();
  const palm = new Vector3();
  const line = new Vector3();
  const pole = new Vector3();

  /** Turns a bone by the smallest angle that swings the point `from` towards the point `to`. */
  function swing(bone: Object3D, from: Vector3, to: Vector3): void {
    bone.getWorldPosition(line);
    rotation.setFromUnitVectors(from.sub(line).normalize(), to.sub(line).normalize());
    setWorldRotation(bone, rotation.multiply(bone.getWorldQuaternion(inverse)));
  }

  /** Bends an arm until the hand reaches its end of an item that is held with both hands. */
  function reach(arm: HoldingArm, spacing: number, lift: number): void {
    const side = arm === left ? 1 : -1;
    const { upperArm, lowerArm, hand } = arm;
    upperArm.getWorldPosition(shoulder);
    const aside = Math.abs(body.worldToLocal(target.copy(shoulder)).x - middle.x) - spacing / 2;
    const ahead = Math.max(0.5 * armReach, front + 0.5 * handSize);
    // Short arms have to rise to get around a belly.
    const drop = Math.sqrt(Math.max(0, (0.97 * armReach) ** 2 - aside ** 2 - ahead ** 2));
    const low = Math.min(armReach * (hasTablet ? 0.44 : 0.5), drop);
    body.localToWorld(target.set((side * spacing) / 2, lift - low, ahead).add(middle));
    lowerArm.getWorldPosition(elbow);
    getPalm(hand).getWorldPosition(palm);
    const upper = shoulder.distanceTo(elbow);
    const fore = elbow.distanceTo(palm);
    const away = MathUtils.clamp(
      shoulder.distanceTo(target),
      Math.abs(upper - fore) + 0.0001,
      upper + fore - 0.0001,
    );
    line.subVectors(target, shoulder).normalize();
    if (hasTablet) pole.set(0.3 * side, -1, -0.4);
    else pole.set(side, -1, 0);
    pole.transformDirection(body.matrixWorld).projectOnPlane(line).normalize();
    const along = (upper ** 2 - fore ** 2 + away ** 2) / (2 * away);
    shoulder.addScaledVector(line, along);
    shoulder.addScaledVector(pole, Math.sqrt(Math.max(0, upper ** 2 - along ** 2)));
    swing(upperArm, elbow, shoulder);
    swing(lowerArm, getPalm(hand).getWorldPosition(palm), target);
  }

  return (time: number, isGesturing: boolean): void => {
    if (hands.length === 0 || (grip && isGesturing)) return;
    body.updateWorldMatrix(true, true);
    if (grip) {
      left.upperArm.getWorldPosition(middle).add(right.upperArm.getWorldPosition(target));
      body.worldToLocal(middle.multiplyScalar(0.5));
      const bob = hasTablet ? Math.sin(1.6 * time) * 0.006 : 0;
      const tap = hasTablet ? Math.max(0, Math.sin(2.1 * time)) ** 8 * 0.025 : 0;
      reach(right, grip.spacing * handSize, bob);
      reach(left, grip.spacing * handSize - 2 * tap, grip.lift * handSize + bob + 0.4 * tap);
    }
    for (const [at, hand] of hands.entries()) {
      body.getWorldQuaternion(rotation);
      const grasp = grasps[at];
      if (grasp) setWorldRotation(hand, rotation.multiply(grasp));
      else grasps[at] = rotation.invert().multiply(hand.getWorldQuaternion(inverse)).clone();
    }
  };
}
