import { Color, MathUtils } from 'three';

/**
 * Returns the next random number. `state` can be restored, to continue after a cached drawing as
 * if it had been drawn again.
 */
export type SeededRandom = { (): number; state: number };

/** Creates a random number generator for numbers from 0 to 1. The same seed results in the same numbers on every client. */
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
