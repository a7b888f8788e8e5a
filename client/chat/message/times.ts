// Made once: making one costs more than a whole message row.
const clock = new Intl.DateTimeFormat(undefined, { hour: 'numeric', minute: '2-digit' });
const full = new Intl.DateTimeFormat(undefined, { dateStyle: 'full', timeStyle: 'medium' });

/** `2:05 PM`, for the gutter. */
export const clockTime = (time: string): string => clock.format(new Date(time));

/** The whole local date and time, for tooltips. */
export const fullTime = (time: string): string => full.format(new Date(time));
