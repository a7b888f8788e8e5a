import type { Star } from './stars.ts';

const DAY_MS = 86_400_000;
/** Days from one new moon to the next. */
const SYNODIC_MONTH = 29.530588853;
/** Julian date of a new moon. */
const NEW_MOON = 2_451_550.1;
/** Julian date of noon on 1 January 2000. */
const EPOCH = 2_451_545;

const PHASES = [
  'New moon',
  'Waxing crescent',
  'First quarter',
  'Waxing gibbous',
  'Full moon',
  'Waning gibbous',
  'Last quarter',
  'Waning crescent',
] as const;

const julianDate = (date: Date): number => date.getTime() / DAY_MS + 2_440_587.5;

/** Modulo whose result is never negative. */
const wrap = (value: number, length: number): number => ((value % length) + length) % length;

type MoonPhase = {
  readonly name: (typeof PHASES)[number];
  /** The lit part of the disc, from 0 to 1. */
  readonly illumination: number;
  /** Progress from one new moon to the next, from 0 to 1. */
  readonly fraction: number;
};

export function moonPhase(date: Date): MoonPhase {
  const fraction = wrap(julianDate(date) - NEW_MOON, SYNODIC_MONTH) / SYNODIC_MONTH;
  const name = PHASES[Math.floor(8 * fraction + 0.5) % 8] ?? PHASES[0];
  return { name, illumination: (1 - Math.cos(2 * Math.PI * fraction)) / 2, fraction };
}

/**
 * Returns the sidereal time in hours: the right ascension that is highest in the sky at `date`. The longitude is in
 * degrees, positive to the east.
 */
export const siderealTime = (date: Date, longitude: number): number =>
  wrap(18.697374558 + 24.06570982441908 * (julianDate(date) - EPOCH) + longitude / 15, 24);

type ChartPoint = { readonly x: number; readonly y: number };

/**
 * Returns a star's position on a round chart with radius 1 and the celestial pole in the middle. Undefined if the star is
 * more than `reach` degrees from the pole.
 */
export function projectStar({ ra, dec }: Star, sidereal: number, reach: number): ChartPoint | undefined {
  const radius = (90 - dec) / reach;
  if (radius < 0 || radius > 1) return undefined;
  const hourAngle = ((sidereal - ra) * 15 * Math.PI) / 180;
  return { x: Math.sin(hourAngle) * radius, y: Math.cos(hourAngle) * radius };
}
