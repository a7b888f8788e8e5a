import { Color, Vector3 } from 'three';
import { denHalfSize } from '#rules/den/room/size.ts';
import type { ShowcaseKit } from '../showcaseKit.ts';

export const CONFETTI_COLORS = ['#ff4d6d', '#4dd2ff', '#ffe14d', '#7dff6a', '#c77dff', '#ff9f1c'] as const;

const COLORS = [...CONFETTI_COLORS, '#ffffff'].map(color => new Color(color));
/** Returns the colour of a piece of confetti, which can also be white. */
export const getConfettiColor = (at: number): Color => COLORS[at % COLORS.length] ?? new Color();

/** All confetti of a shot disappears after this time. */
export const SHOT_SECONDS = 10;

/** Returns a function that keeps a point inside the room, so that confetti slides along the ceiling and the outer walls. */
export function createBounds({ den, wallHeight }: ShowcaseKit): (at: Vector3) => void {
  const half = denHalfSize(den) - 0.02;
  const most = new Vector3(half, wallHeight - 0.02, half);
  const least = new Vector3(-half, 0, -half);
  return at => {
    at.clamp(least, most);
  };
}

/** Sets the velocity of a piece leaving the barrel, with some random spread. */
export function launch(
  velocity: Vector3,
  aim: Vector3,
  speed: number,
  [wide, high]: readonly [number, number],
): void {
  velocity.copy(aim).multiplyScalar(speed);
  velocity.x += (Math.random() - 0.5) * wide;
  velocity.y += Math.random() * high;
  velocity.z += (Math.random() - 0.5) * wide;
}
