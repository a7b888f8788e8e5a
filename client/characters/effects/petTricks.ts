import { Quaternion, Vector3 } from 'three';

const UP = new Vector3(0, 1, 0);
const AHEAD = new Vector3(0, 0, 1);
/** Height of the middle of a pet's body, which it rolls around, as a fraction of its size. */
const WAIST = 0.15;
const TRICK_SECONDS = 1.2;
const SIT_SECONDS = 4;

type PetTransform = { readonly at: Vector3; readonly turn: Quaternion; readonly size: Vector3 };

export function createPetTricks() {
  let trick: { readonly kind: string; readonly start: number; readonly length: number } | null = null;
  const extraTurn = new Quaternion();
  const waist = new Vector3();
  return {
    get isSitting() {
      return trick?.kind === 'sit';
    },
    start(kind: string, clock: number): void {
      trick = { kind, start: clock, length: kind === 'sit' ? SIT_SECONDS : TRICK_SECONDS };
    },
    update(clock: number): void {
      if (trick && clock - trick.start >= trick.length) trick = null;
    },
    /** Adds the trick to the pet's position, rotation and size. */
    show({ at, turn, size }: PetTransform, clock: number, scale: number): void {
      if (!trick) return;
      const share = (clock - trick.start) / trick.length;
      if (trick.kind === 'roll') {
        turn.multiply(extraTurn.setFromAxisAngle(AHEAD, share * 2 * Math.PI));
        // Roll around the middle of the body. Around its feet, it would roll through the floor.
        waist.set(0, WAIST * scale, 0);
        at.add(waist).sub(waist.applyQuaternion(turn));
        at.y += 0.1 * Math.sin(Math.PI * share) * scale;
      } else if (trick.kind === 'spin') {
        turn.multiply(extraTurn.setFromAxisAngle(UP, share * 4 * Math.PI));
        at.y += 0.12 * Math.sin(Math.PI * share) * scale;
      } else {
        const down = Math.sin((Math.min(1, 6 * share) * Math.PI) / 2);
        size.y *= 1 - 0.22 * down * (share > 0.85 ? (1 - share) / 0.15 : 1);
      }
    },
  };
}
