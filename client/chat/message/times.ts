import { clock } from '#core/format.ts';

const full = new Intl.DateTimeFormat(undefined, { dateStyle: 'full', timeStyle: 'medium' });

/** `2:05 PM`, or `14:05` where clocks show that. */
export const clockTime = (time: string): string => clock.format(new Date(time));

/** The whole local date and time, for tooltips. */
export const fullTime = (time: string): string => full.format(new Date(time));
