import type { PropToolkit } from '../toolkit/propToolkit.ts';
import { runEvery } from './runEvery.ts';

const BURNING_MS = 60;
const CALM_MS = 140;

/** Animates the flames, and makes their light flicker around its original brightness. */
export function animateFires({ fires, flickerLights }: PropToolkit, isCalm: boolean): (now: number) => void {
  const lights = flickerLights.map(light => ({ light, usual: light.intensity }));
  let tick = 0;
  return runEvery(isCalm ? CALM_MS : BURNING_MS, () => {
    tick++;
    for (const { light, usual } of lights) light.intensity = usual * (0.82 + 0.3 * Math.random());
    for (const burn of fires) burn(tick);
  });
}
