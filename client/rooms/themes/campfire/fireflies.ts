/*
 * Scatters fireflies in a ring around the fire and returns their points with a function that lets
 * them drift.
 */
import type { Triple } from '#scene/pieces.ts';
import { createMotes } from '../kit/motes.ts';
import type { RoomKit } from '../kit/roomKit.ts';

const FIREFLIES = 70;
const DRIFT = { reach: [0.8, 0.3, 0.8], speed: [0.0004, 0.0011, 0.0005] } as const;

/** True between the seats and the screen, where fireflies would be distracting. */
const hidesScreen = (x: number, z: number): boolean => Math.abs(x) < 5 && z > -11 && z < -3;

export function releaseFireflies(kit: RoomKit) {
  const places: Triple[] = [];
  // Spots in front of the screen are drawn again until the number is complete. The ring from 6 to
  // 24 must therefore reach beyond the hidden area, or the loop wouldn't end.
  while (places.length < FIREFLIES) {
    const angle = 2 * Math.PI * kit.random();
    const distance = 6 + 18 * kit.random();
    const [x, z] = [Math.sin(angle) * distance, Math.cos(angle) * distance];
    if (!hidesScreen(x, z)) places.push([x, 0.6 + 2.4 * kit.random(), z]);
  }
  const swarm = createMotes(kit, { places, size: 0.09, color: '#e8ff9a', opacity: 0.85 });
  return { points: swarm.points, update: (time: number) => swarm.drift(time, DRIFT) };
}
