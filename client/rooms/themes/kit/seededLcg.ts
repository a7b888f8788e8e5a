import { Color, MathUtils } from 'three';

/** Returns the next number. When a cached drawing is reused, `state` is set to the value it had after drawing. */
export type SeededRandom = { (): number; state: number };

/** Returns random numbers from 0 to 1 that are the same on every client with the same seed. */
export function seededLcg(seed: number): SeededRandom {
  const next = () => {
    next.state = (Math.imul(next.state, 1664525) + 1013904223) >>> 0;
    return next.state / 2 ** 32;
  };
  next.state = seed >>> 0;
  return next;
}

/** Creates a colour from hue, saturation and lightness, each from 0 to 1. Other hues wrap around. */
export const hslColor = (hue: number, saturation: number, lightness: number): Color =>
  new Color().setHSL(MathUtils.euclideanModulo(hue, 1), saturation, lightness);
