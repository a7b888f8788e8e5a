import { MathUtils, type Object3D, Quaternion } from 'three';

const SECONDS = 0.18;

/** Lets a body go over into its next pose instead of jumping there. `bones` are all that it turns; `lifted` goes up and down. */
export function createPoseChange(bones: readonly Object3D[], lifted: Object3D) {
  const turns = bones.map(bone => ({ bone, from: new Quaternion() }));
  let height = 0;
  let left = 0;
  return {
    /** Before the new pose is taken for the first time. */
    begin(): void {
      left = SECONDS;
      height = lifted.position.y;
      for (const { bone, from } of turns) from.copy(bone.quaternion);
    },
    /** From here on the pose is taken at once. */
    skip(): void {
      left = 0;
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
