import { type Object3D, Quaternion, Vector3 } from 'three';
import { isReducedMotion } from '#core/settings/motion.ts';
import { getPetScale } from '../body/characterBody.ts';
import type { PetModel, PetStep } from '../body/petModel.ts';
import { createPetHop } from './petHop.ts';
import { MAX_STEP, type PetMoment, UP } from './petMotion.ts';

type StagePetOptions = {
  readonly pet: PetModel;
  readonly owner: Object3D;
  /** Radius of the owner's platform. */
  readonly radius: number;
};

/** Returns a function that lets a pet walk in a circle around its owner. Call it in each frame. */
export function createStagePet({ pet, owner, radius }: StagePetOptions) {
  const hop = createPetHop();
  const how: { -readonly [Key in keyof PetStep]: PetStep[Key] } = { moving: false, running: false };
  if (!pet.realistic) how.hop = hop.state;
  let angle = 0.7;
  const place = new Vector3();
  const turn = new Quaternion();
  const size = new Vector3();

  return ({ step, clock, height }: PetMoment): void => {
    owner.updateWorldMatrix(true, false);
    const passed = isReducedMotion() ? 0 : Math.min(step, MAX_STEP);
    const scale = Math.min(getPetScale(height), 1.75 * radius);
    const orbit = 0.89 * radius - 0.3 * scale - 0.015;
    angle += 0.45 * passed;
    // The platform stays in place when the owner is lifted onto a seat.
    place.set(Math.cos(angle) * orbit, -owner.position.y, Math.sin(angle) * orbit);
    turn.setFromAxisAngle(UP, -angle);
    pet.object.matrixWorld.compose(place, turn, size.setScalar(scale)).premultiply(owner.matrixWorld);
    how.moving = passed > 0;
    how.speed = (0.45 * orbit) / scale;
    hop.update(clock, true, how.moving ? 0.35 : 0);
    pet.update(passed, how);
  };
}
