import { Color, MathUtils } from 'three';

/** Gives the next number. Where a cached drawing is used again, `state` is set to where the drawing had ended. */
export type SeededRandom = { (): number; state: number };

/** Numbers from 0 to 1 that every client draws alike from the same seed. */
export function seededLcg(seed: number): SeededRandom {
  const next = () => {
    next.state = (Math.imul(next.state, 1664525) + 1013904223) >>> 0;
    return next.state / 2 ** 32;
  };
  next.state = seed >>> 0;
  return next;
}

/** A colour by its hue, saturation and lightness, each from 0 to 1; any other hue starts over. */
export const hslColor = (hue: number, saturation: number, lightness: number): Color =>
  new Color().setHSL(MathUtils.euclideanModulo(hue, 1), saturation, lightness);
