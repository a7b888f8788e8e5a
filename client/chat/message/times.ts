import { clock } from '#core/format.ts';

const full = new Intl.DateTimeFormat(undefined, { dateStyle: 'full', timeStyle: 'medium' });

/** What the reader's language calls the halves of the day, where its clocks have them. */
const HALVES = [0, 12].map(hour => {
  const parts = clock.formatToParts(new Date(2000, 0, 1, hour));
  return parts.find(({ type }) => type === 'dayPeriod')?.value ?? '';
});

/** `2:05`, for the narrow gutter: the half of the day stands in the tooltip. */
export const clockTime = (time: string): string =>
  HALVES.reduce((text, half) => text.replace(half, ''), clock.format(new Date(time))).trim();

/** The whole local date and time, for tooltips. */
export const fullTime = (time: string): string => full.format(new Date(time));
