import { clock } from '#core/text/format.ts';

const full = new Intl.DateTimeFormat(undefined, { dateStyle: 'full', timeStyle: 'medium' });

/** Returns a time such as `2:05 PM`, or `14:05` if the locale uses 24 hours. */
export const formatClockTime = (time: string): string => clock.format(new Date(time));

/** Returns the full local date and time, for tooltips. */
export const formatFullTime = (time: string): string => full.format(new Date(time));
