import { Color, MathUtils } from 'three';

/** Numbers from 0 to 1 that every client draws alike from the same seed. */
export function seededLcg(seed: number): () => number {
  let state = seed >>> 0;
  return () => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    return state / 2 ** 32;
  };
}

/** A colour by its hue, saturation and lightness, each from 0 to 1; any other hue starts over. */
export const hslColor = (hue: number, saturation: number, lightness: number): Color =>
  new Color().setHSL(MathUtils.euclideanModulo(hue, 1), saturation, lightness);
