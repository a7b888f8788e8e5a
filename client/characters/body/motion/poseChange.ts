import { MathUtils, type Object3D, Quaternion } from 'three';
import type { EmoteId } from '#contract/loungeHub.ts';
import type { CharacterPose } from '../characterBody.ts';

const SECONDS = 0.18;
const SEATING_SECONDS = 0.35;

/**
 * Blends from one pose into the next. `bones` are all bones that poses rotate, `lifted` is the node
 * that poses raise and lower.
 */
export function createPoseChange(bones: readonly Object3D[], lifted: Object3D) {
  const turns = bones.map(bone => ({ bone, from: new Quaternion() }));
  let height = 0;
  let length = SECONDS;
  let left = 0;
  /** False until the first change of pose. A character that is seated from the start isn't shown sitting down. */
  let hasMoved = false;
  const last: { pose: CharacterPose; emote: EmoteId | null } = { pose: 'idle', emote: null };
  return {
    /** Call this in each frame before posing the bones. `seat` is the height of the seat above the floor. */
    detectChange(pose: CharacterPose, emote: EmoteId | null, step: number, seat: number): void {
      const isNew = pose !== last.pose || emote !== last.emote;
      // The caller has just moved the whole body onto the seat, or back to the floor.
      const rise = pose === last.pose ? 0 : pose === 'sit' ? seat : last.pose === 'sit' ? -seat : 0;
      last.pose = pose;
      last.emote = emote;
      const isAtOnce = step === 0 || !hasMoved;
      hasMoved ||= step > 0;
      if (isAtOnce) left = 0;
      else if (isNew) {
        left = length = rise === 0 ? SECONDS : SEATING_SECONDS;
        height = lifted.position.y - rise;
        for (const { bone, from } of turns) from.copy(bone.quaternion);
      }
    },
    /** Call this in each frame after posing the bones. */
    blend(step: number): void {
      if (left <= 0) return;
      left = Math.max(0, left - step);
      const share = MathUtils.smoothstep(left, 0, length);
      lifted.position.y += (height - lifted.position.y) * share;
      for (const { bone, from } of turns) bone.quaternion.slerp(from, share);
    },
  };
}
