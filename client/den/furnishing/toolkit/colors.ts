import { Color } from 'three';

/** The colour of taps, posts, rods and handles. */
export const FIXTURE_METAL_COLOR = '#b9bec6';
export const BRASS_COLOR = '#d6b25a';
export const METAL_COLORS: ReadonlySet<string> = new Set([FIXTURE_METAL_COLOR, BRASS_COLOR]);

const toText = (color: Color) => `#${color.getHexString()}`;

/** Changes the brightness of a colour: a factor below 1 makes it darker, above 1 lighter. */
export const shade = (color: string, factor: number): string =>
  toText(new Color(color).multiplyScalar(factor));

/** Mixes two colours. `share` is the fraction of the second one. */
export const mixColors = (from: string, to: string, share: number): string =>
  toText(new Color(from).lerp(new Color(to), share));
