import { MathUtils } from 'three';
import { getShortestTurn } from '#rules/rooms/floor.ts';
import type { CharacterBody } from '../body/characterBody.ts';

/** How far a neck can turn, in radians. */
const FARTHEST = 0.8;

/** Turns a character's face towards the viewer, and a little towards their pointer. */
export function createGaze() {
  const wanted = { x: 0, y: 0 };
  const gaze = { yaw: 0, pitch: 0 };
  return {
    /** Sets where the pointer is, to the right and upwards, from -1 to 1. (0, 0) is straight ahead. */
    lookAt(x: number, y: number): void {
      wanted.x = x;
      wanted.y = y;
    },
    /** `around` is the angle between the camera and the character's front, in radians. */
    update(body: CharacterBody | null, around: number, step: number): void {
      const yaw = MathUtils.clamp(getShortestTurn(around + 0.6 * wanted.x), -FARTHEST, FARTHEST);
      const share = Math.min(1, 6 * step);
      gaze.yaw += (yaw - gaze.yaw) * share;
      gaze.pitch += (0.3 * wanted.y - gaze.pitch) * share;
      body?.turnHead(gaze.yaw, gaze.pitch);
    },
  };
}
