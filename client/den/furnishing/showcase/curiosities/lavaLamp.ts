/*
 * Builds a lava lamp on a stand and moves wax blobs inside its glass. The fixed parts are turned
 * from profiles of radius and height pairs. The animator computes each blob's height, size and
 * sideways position directly from the time, without stored state, and uses the glass profile to
 * keep the wax within the wall.
 */
import { type Material, MathUtils, SphereGeometry } from 'three';
import { lathe } from '#scene/lathe.ts';
import { shade } from '../../toolkit/colors.ts';
import type { PropBuilder } from '../../toolkit/propToolkit.ts';
import type { ShowcaseKit } from '../showcaseKit.ts';

const STAND = [
  [0, 0],
  [0.19, 0],
  [0.2, 0.02],
  [0.16, 0.04],
  [0.12, 0.1],
  [0.07, 0.2],
  [0.06, 0.3],
  [0.09, 0.38],
  [0.16, 0.42],
  [0.17, 0.46],
  [0.16, 0.5],
  [0.14, 0.52],
  [0.14, 0.56],
  [0, 0.56],
] as const;
const FOOT = [
  [0, 0],
  [0.12, 0],
  [0.125, 0.012],
  [0.11, 0.05],
  [0.085, 0.13],
  [0.062, 0.2],
  [0.052, 0.24],
  [0, 0.24],
] as const;
/**
 * Heights have to ascend, because getRadius searches this list in order.
 */
const GLOBE = [
  [0.05, 0.24],
  [0.056, 0.32],
  [0.07, 0.46],
  [0.075, 0.58],
  [0.066, 0.72],
  [0.052, 0.85],
  [0.038, 0.95],
  [0.03, 1],
] as const;
const CAP = [
  [0, 0],
  [0.036, 0],
  [0.04, 0.02],
  [0.034, 0.05],
  [0.02, 0.075],
  [0, 0.08],
] as const;

/** The lowest height of the wax, and how far it rises from there. */
const LOWEST = 0.36;
const RISE = 0.55;
const BLOBS = [0, 1, 2, 3, 4, 5];

/**
 * Interpolates the glass radius between the two profile points around a height: 0.39 is halfway
 * between 0.32 and 0.46, which gives 0.063. Above the last point it stays at 0.03.
 */
function getRadius(height: number): number {
  let below: (typeof GLOBE)[number] | null = null;
  for (const point of GLOBE) {
    if (below && point[1] >= height)
      return MathUtils.mapLinear(height, below[1], point[1], below[0], point[0]);
    below = point;
  }
  return 0.03;
}

export function lavaLamp(showcase: ShowcaseKit): PropBuilder {
  const { add, addGroup, animated, animators, glass, glow, physical, unlit, wood } = showcase;

  return (group, _item, color) => {
    const ball = showcase.cachedGeometry('wax', () => new SphereGeometry(1, 24, 16));
    add(group, [['shape', lathe(STAND, 40), [0, 0, 0], wood('#6b4a2c', { gloss: 0.7 })]]);
    // Stands on top of the stand, which ends at 0.56. All heights of glass and wax are in this
    // group's units, before the scaling.
    const lamp = addGroup(group, [0, 0.56, 0]);
    lamp.scale.setScalar(0.78);
    const metal = physical(shade(color, 0.55), { metalness: 0.85, roughness: 0.22, envMapIntensity: 1.5 });
    const liquid = physical(shade(color, 0.3), {
      emissive: shade(color, 0.35),
      emissiveIntensity: 0.55,
      transparent: true,
      opacity: 0.4,
      roughness: 0.1,
      clearcoat: 1,
      depthWrite: false,
    });
    // Slightly narrower than the glass, so that the two surfaces don't coincide.
    const inside = GLOBE.map(([radius, height]) => [radius * 0.94, height] as const);
    add(lamp, [
      ['shape', lathe(FOOT, 40), [0, 0, 0], metal],
      ['shape', lathe(CAP, 28), [0, 0.975, 0], metal],
      ['shape', lathe(inside, 40), [0, 0, 0], liquid],
      ['shape', lathe(GLOBE, 40), [0, 0, 0], glass('#f2f8ff', 0.12)],
      ['ellipsoid', [0.03, 0.03, 0.03], [0, 0.27, 0], unlit({ color: '#fff1c4' })],
    ]);
    // In front of the lamp, because a light inside would make it look white.
    glow(group, { at: [0, 0.95, 0.45], color, intensity: 1.4, distance: 3.2 });

    const wax: Material = physical(color, {
      emissive: color,
      emissiveIntensity: 0.6,
      roughness: 0.25,
      clearcoat: 0.6,
      envMapIntensity: 0.6,
    });
    // The wax shares one unit sphere, so the scale set by the animator is its actual radius.
    const addWax = (height: number) => animated(showcase.mesh(ball, wax, [0, height, 0], lamp));
    const pool = addWax(0.3);
    const blobs = BLOBS.map(() => addWax(0.4));
    animators.push(seconds => {
      pool.scale.set(0.048, 0.035 + 0.006 * Math.sin(0.35 * seconds), 0.048);
      let n = 0;
      for (const blob of blobs) {
        // Runs from -1 to 1, with a different speed and phase for each blob so that they drift
        // apart. The height therefore stays between 0.36 and 0.91.
        const way = Math.sin((0.17 + 0.045 * n) * seconds + 1.9 * n + 1);
        const height = LOWEST + (RISE * (way + 1)) / 2;
        const full = 0.026 + 0.02 * Math.sin(0.5 * seconds + n) ** 2 + (n === 0 ? 0.016 : 0);
        const glassRadius = getRadius(height);
        // Blobs shrink near the narrow top: at 0.91 the factor is 1 - 1.2 * 0.13 = 0.844. Whatever
        // their full size, they never exceed 85% of the glass radius.
        const radius = Math.min(full * (1 - 1.2 * Math.max(0, height - 0.78)), 0.85 * glassRadius);
        // The free space beside the blob. The factor 0.7 is just below 1 / √2, so even with the
        // largest offset on both axes the blob stays within 93% of the glass radius.
        const room = 0.7 * Math.max(0, 0.93 * glassRadius - radius);
        blob.position.set(
          room * Math.sin(0.31 * seconds + 2 * n),
          height,
          room * Math.cos(0.27 * seconds + n),
        );
        blob.scale.set(radius, radius * (1.2 + 0.35 * Math.sin(0.9 * seconds + n)), radius);
        n++;
      }
    });
  };
}
