// Made once: making one costs more than a whole message row.
const clock = new Intl.DateTimeFormat(undefined, { hour: 'numeric', minute: '2-digit' });
const full = new Intl.DateTimeFormat(undefined, { dateStyle: 'full', timeStyle: 'medium' });

/** `2:05`, for the narrow gutter: the half of the day stands in the tooltip. */
export const clockTime = (time: string): string =>
  clock
    .formatToParts(new Date(time))
    .filter(({ type }) => type !== 'dayPeriod')
    .map(({ value }) => value)
    .join('')
    .trim();

/** The whole local date and time, for tooltips. */
export const fullTime = (time: string): string => full.format(new Date(time));
