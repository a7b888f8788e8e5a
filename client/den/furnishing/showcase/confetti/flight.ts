import { Color, Vector3 } from 'three';
import { denHalfSize } from '#rules/den/room/size.ts';
import type { ShowcaseKit } from '../showcaseKit.ts';

export const CONFETTI_COLORS = ['#ff4d6d', '#4dd2ff', '#ffe14d', '#7dff6a', '#c77dff', '#ff9f1c'] as const;

const COLORS = [...CONFETTI_COLORS, '#ffffff'].map(color => new Color(color));
/** What flies is white, too. */
export const colorOf = (at: number): Color => COLORS[at % COLORS.length] ?? new Color();

/** Then all that a shot has thrown is gone. */
export const SHOT_SECONDS = 10;

/** What hits the ceiling or an outer wall slides along it. */
export function createBounds({ den, wallHeight }: ShowcaseKit): (at: Vector3) => void {
  const half = denHalfSize(den) - 0.02;
  const most = new Vector3(half, wallHeight - 0.02, half);
  const least = new Vector3(-half, 0, -half);
  return at => {
    at.clamp(least, most);
  };
}

/** Out of the barrel, each its own way. */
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
