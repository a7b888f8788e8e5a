import type { PetHop } from '../body/petModel.ts';

/** Angular frequency of the hops, in radians per second. Each hop is half a circle. */
const HOPS = 11;

/** Calculates how pets without real legs hop along, and sometimes jump for joy. */
export function createPetHop() {
  const hop = { lift: 0, stretch: 1, tilt: 0 };
  return {
    /** Always the same object. `update` changes it. */
    state: hop as PetHop,
    /** `vigour` is 1 at full speed. */
    update(clock: number, moving: boolean, vigour = 1): void {
      const jump = (clock % 5) / 0.35;
      const height = Math.abs(Math.sin(HOPS * clock));
      hop.lift = moving ? 0.1 * vigour * height : jump < 1 ? 0.08 * Math.sin(Math.PI * jump) : 0;
      hop.stretch = moving ? 1 + vigour * (0.12 * height - 0.06) : 1 + 0.03 * Math.sin(2.2 * clock);
      hop.tilt = moving ? -0.16 * vigour * Math.sin(2 * HOPS * clock) : 0;
    },
  };
}
