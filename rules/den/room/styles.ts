/*
 * Holds the choices for the look of a den, as tables from id to label or light settings, and works
 * out the colour of its ceiling. The `Record` types make the compiler demand an entry for each id
 * in the contract and reject unknown ones, so a new id has to be added in both places.
 */
import type {
  CeilingStyle,
  DenLayout,
  DenMoodId,
  DenView,
  DenWeather,
  FloorStyle,
  WallStyle,
} from '#contract/places/denLayout.ts';

export type DenMood = {
  readonly label: string;
  readonly light: string;
  /** Intensity of the light, as a factor. */
  readonly fill: number;
  /** Colour of the sky in the windows. */
  readonly sky: string;
};

/**
 * `fill` is relative to the warm mood, which has 1: golden hour is brighter at 1.15, and night is
 * the dimmest at 0.55.
 */
export const DEN_MOODS: Readonly<Record<DenMoodId, DenMood>> = {
  warm: { label: 'Warm', light: '#ffd6a0', fill: 1, sky: '#f2c79a' },
  golden: { label: 'Golden hour', light: '#ffbf73', fill: 1.15, sky: '#f59f5b' },
  dusk: { label: 'Dusk', light: '#e0a6c8', fill: 0.8, sky: '#6f5a8f' },
  night: { label: 'Night', light: '#ffc98a', fill: 0.55, sky: '#1c2340' },
};

/**
 * A view is independent of the weather, although both tables have the key `rain`: the rainy cabin
 * sets this view and no weather.
 */
export const DEN_VIEWS: Readonly<Record<DenView, string>> = {
  forest: 'Forest',
  rain: 'Rainy hills',
  city: 'City lights',
  garden: 'Garden',
  sea: 'Seaside',
};

export const DEN_WEATHER: Readonly<Record<DenWeather, string>> = {
  clear: 'Clear',
  rain: 'Rain',
  snow: 'Snow',
  storm: 'Thunderstorm',
};

/** In these tables, the first entry is the default. */
export const FLOOR_STYLES: Readonly<Record<FloorStyle, string>> = {
  planks: 'Wood planks',
  parquet: 'Parquet',
  tiles: 'Square tiles',
  checker: 'Checkerboard',
  marble: 'Marble',
  stone: 'Flagstone',
  carpet: 'Carpet',
  concrete: 'Concrete',
};

/**
 * `tiles` is also a floor style with another label, so a style has to be looked up in its own
 * table.
 */
export const WALL_STYLES: Readonly<Record<WallStyle, string>> = {
  wallpaper: 'Wallpaper',
  paint: 'Plain paint',
  brick: 'Brick',
  tiles: 'Bathroom tiles',
  stripes: 'Stripes',
  panels: 'Wood panels',
};

export const ceilingStyles: Readonly<Record<CeilingStyle, string>> = {
  beams: 'Beams',
  plain: 'Plain',
  wood: 'Wood boards',
  coffered: 'Coffered',
};

export const DEFAULT_CEILING_COLOR = '#f2e6d0';
/**
 * Applies to the style `wood` only; beams and coffered ceilings take the default colour.
 */
const WOODEN_CEILING_COLOR = '#9a6b43';

/** Wooden ceilings keep the colour of wood until their owner paints them. */
export const denCeilingColor = (den: Pick<DenLayout, 'ceilingColor' | 'ceilingStyle'>): string =>
  den.ceilingColor ?? (den.ceilingStyle === 'wood' ? WOODEN_CEILING_COLOR : DEFAULT_CEILING_COLOR);

export const DEFAULT_PLANT_POT_COLOR = '#c4704a';
