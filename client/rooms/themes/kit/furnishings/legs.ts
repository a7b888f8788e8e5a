import type { Group } from 'three';
import type { RoomKit } from '../roomKit.ts';

/** Calls `place` with evenly spaced angles around a full circle. */
export function repeatAround(steps: number, place: (angle: number, step: number) => void, start = 0): void {
  for (let step = 0; step < steps; step++) place(start + (step / steps) * 2 * Math.PI, step);
}

type Legs = {
  readonly count: number;
  readonly leg: readonly [top: number, foot: number, length: number];
  /** The distance of each leg's centre from the middle, and its height. */
  readonly distance: number;
  readonly height: number;
  /** How far the feet spread out, in radians. */
  readonly spread?: number;
  readonly start?: number;
  readonly color: string;
};

export function addLegs(kit: RoomKit, parent: Group, legs: Legs): void {
  const { count, distance, height, spread = 0, start = 0, color } = legs;
  repeatAround(
    count,
    angle => {
      const leg = kit.cylinder(
        ...legs.leg,
        [Math.sin(angle) * distance, height, Math.cos(angle) * distance],
        color,
        parent,
      );
      leg.rotation.set(-spread, angle, 0, 'YXZ');
    },
    start,
  );
}
