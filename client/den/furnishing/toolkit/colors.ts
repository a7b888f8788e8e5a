import { Color } from 'three';

/** Taps, posts, rods and handles. */
export const FIXTURE_METAL_COLOR = '#b9bec6';
export const BRASS_COLOR = '#d6b25a';
export const METAL_COLORS: ReadonlySet<string> = new Set([FIXTURE_METAL_COLOR, BRASS_COLOR]);

const textOf = (color: Color) => `#${color.getHexString()}`;

/** A colour with that much of its light: darker below 1, lighter above. */
export const shade = (color: string, factor: number): string =>
  textOf(new Color(color).multiplyScalar(factor));

/** A colour on its way to another one. */
export const mixColors = (from: string, to: string, share: number): string =>
  textOf(new Color(from).lerp(new Color(to), share));
