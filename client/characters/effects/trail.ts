import { Vector3 } from 'three';
import { createParticleCloud } from '#scene/particleCloud.ts';
import type { ParticleEffect, ParticleSprite } from './sprites.ts';

const COUNT = 24;
const INTERVAL_SECONDS = 0.07;
const LIFE_SECONDS = 0.9;

type Trail = {
  readonly sprite: ParticleSprite;
  readonly size: number;
  /** How fast the particles rise, in metres per second. */
  readonly rise: number;
  /** Defaults to the colour of the aura. */
  readonly color?: string;
};

/** In the order of `TRAILS`. */
const TRAIL_KINDS: readonly (Trail | null)[] = [
  null,
  { sprite: 'dust', size: 0.3, rise: 0.15, color: '#d9c6a3' },
  { sprite: 'petal', size: 0.2, rise: 0.3, color: '#ffb3c8' },
  { sprite: 'sparkle', size: 0.18, rise: 0.3 },
];

/** Creates the trail that someone leaves while walking. Returns null if there is none. */
export function createTrail({ owner, kind, color, sprites }: ParticleEffect) {
  const trail = TRAIL_KINDS[kind];
  if (!trail) return null;
  const cloud = createParticleCloud({
    count: COUNT,
    sprite: sprites.get(trail.sprite),
    size: trail.size,
    color: trail.color ?? color,
  });
  // Points stay where they were left, so they are in world coordinates.
  cloud.points.matrixAutoUpdate = false;
  cloud.points.matrixWorldAutoUpdate = false;
  owner.add(cloud.points);

  const ages = new Float32Array(COUNT).fill(9);
  const feet = new Vector3();
  let next = 0;
  let wait = 0;
  return {
    update(step: number, isWalking: boolean): void {
      wait -= step;
      if (isWalking && wait <= 0) {
        wait = INTERVAL_SECONDS;
        owner.getWorldPosition(feet);
        const aside = () => 0.3 * Math.random() - 0.15;
        cloud.place(next, feet.x + aside(), feet.y + 0.04, feet.z + aside());
        ages[next] = 0;
        next = (next + 1) % COUNT;
      }
      for (let point = 0; point < COUNT; point += 1) {
        const age = (ages[point] ?? 0) + step;
        ages[point] = age;
        const life = Math.max(0, 1 - age / LIFE_SECONDS);
        if (life > 0) cloud.lift(point, step * trail.rise);
        cloud.light(point, life);
      }
      cloud.commit();
    },
    dispose: cloud.dispose,
  };
}
