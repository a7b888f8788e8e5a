import type { DenView } from '#contract/places/denLayout.ts';

/** Returns the colour of the sky at an hour of the day. In the evening it depends on the mood of the den. */
export function getSkyColor(hour: number, moodSky: string): string {
  if (hour < 5 || hour >= 21) return '#141a33';
  if (hour < 7) return '#e8a87c';
  if (hour < 17) return '#8fc3e8';
  if (hour < 19) return '#f0a868';
  return moodSky.startsWith('#1') ? moodSky : '#4b3f6e';
}

/** Returns how strongly a rising or setting sun glows. `hour` includes the minutes as a fraction. */
export function sunGlowAmount(hour: number): { readonly amount: number; readonly rising: boolean } {
  const rise = Math.max(0, 1 - Math.abs(hour - 6.6) / 1.1);
  const set = Math.max(0, 1 - Math.abs(hour - 18.5) / 1.3);
  return { amount: Math.max(rise, set), rising: rise > set };
}

export type Daylight = 'day' | 'rain' | 'night';

export const isNightSky = (color: string): boolean => /^#[0-3]/.test(color);

export const getDaylight = (view: DenView, sky: string): Daylight =>
  view === 'rain' ? 'rain' : isNightSky(sky) ? 'night' : 'day';

export type ByDaylight = Readonly<Record<Daylight, string>>;

/** Colours of the land outside, used both in the painted scenery and near the house. */
export const MEADOW: ByDaylight = { day: '#5f8552', rain: '#3f5450', night: '#1a2638' };
export const FIRS: readonly [ByDaylight, ByDaylight] = [
  { day: '#2f5236', rain: '#2c3a33', night: '#141e2a' },
  { day: '#3a6040', rain: '#2c3a33', night: '#141e2a' },
];
export const BUSHES = ['#4c7a3e', '#5f8f4a'] as const;
const FLOWERS = ['#f2a3b8', '#ffe08a', '#f6f1e9', '#b9a2f2'] as const;

export const getFlowerColor = (at: number): string => FLOWERS[((at % 4) + 4) % 4] ?? FLOWERS[0];
