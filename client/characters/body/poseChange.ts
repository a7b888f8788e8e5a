import { MathUtils, type Object3D, Quaternion } from 'three';
import type { EmoteId } from '#contract/loungeHub.ts';
import type { CharacterPose } from './characterBody.ts';

const SECONDS = 0.18;

/** Lets a body go over into its next pose instead of jumping there. `bones` are all that it turns; `lifted` goes up and down. */
export function createPoseChange(bones: readonly Object3D[], lifted: Object3D) {
  const turns = bones.map(bone => ({ bone, from: new Quaternion() }));
  let height = 0;
  let left = 0;
  const last: { pose: CharacterPose; emote: EmoteId | null } = { pose: 'idle', emote: null };
  return {
    /** Before a pose is taken, each frame. */
    note(pose: CharacterPose, emote: EmoteId | null, step: number): void {
      const isNew = pose !== last.pose || emote !== last.emote;
      // Onto a seat and off it, somebody else moves the whole body at once.
      const isSeating = pose !== last.pose && (pose === 'sit' || last.pose === 'sit');
      last.pose = pose;
      last.emote = emote;
      if (step === 0 || isSeating) left = 0;
      else if (isNew) {
        left = SECONDS;
        height = lifted.position.y;
        for (const { bone, from } of turns) from.copy(bone.quaternion);
      }
    },
    /** After a pose was taken, each frame. */
    soften(step: number): void {
      if (left <= 0) return;
      left = Math.max(0, left - step);
      const share = MathUtils.smoothstep(left, 0, SECONDS);
      lifted.position.y += (height - lifted.position.y) * share;
      for (const { bone, from } of turns) bone.quaternion.slerp(from, share);
    },
  };
}
