/*
 * Lights the room with one mood light, four more in large dens, and a spotlight pointing straight
 * down from the pendant unless that is hidden.
 */
import { SpotLight } from 'three';
import { denPendant } from '#rules/den/room/pendant.ts';
import { SIDES } from '#scene/pieces.ts';
import { type DenSite, USUAL_HALF } from './site.ts';

const LAMP_HEIGHT = 2.25;

/** Adds the room's light in the colour of its mood, and the light of the hanging lamp. */
export function lightRoom({ den, half, kit, mood }: DenSite): void {
  const { light, fill } = mood;
  const addMoodLight = (intensity: number, x: number, z: number) =>
    kit.light([x, 2.3, z], light, intensity * fill, 14);
  addMoodLight(6, 0, 1.5);
  // With a half size of 8, these stand at 4 and -4 on both axes.
  if (half > USUAL_HALF)
    for (const x of SIDES) for (const z of SIDES) addMoodLight(3.3, (x * half) / 2, (z * half) / 2);

  const { x, z, hidden, brightness } = denPendant(den);
  if (hidden) return;
  const spot = new SpotLight('#ffd79a', 26 * fill * (brightness ?? 1), 7, 0.9, 0.7, 2);
  spot.position.set(x, LAMP_HEIGHT, z);
  spot.target.position.set(x, 0, z);
  // The target must be in the scene too, or its world position wouldn't be updated.
  kit.group(0, 0, 0).add(spot, spot.target);
}
