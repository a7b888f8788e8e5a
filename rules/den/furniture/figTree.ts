const WEEK = 7 * 24 * 60 * 60 * 1000;
/** A fig tree grows no further. */
export const LAST_FIG_STAGE = 8;

/** A day on this machine's calendar, as a fig tree remembers when it was planted. */
export function localDateText(date = new Date()): string {
  const twoDigits = (value: number) => `${value}`.padStart(2, '0');
  const year = `${date.getFullYear()}`.padStart(4, '0');
  return `${year}-${twoDigits(date.getMonth() + 1)}-${twoDigits(date.getDate())}`;
}

const midnight = (day: string) => Date.parse(`${day}T00:00`);

export const isPlantingDay = (value: unknown): boolean =>
  typeof value === 'string' && /^\d{4}-\d\d-\d\d$/.test(value) && !Number.isNaN(midnight(value));

/** How far a fig tree has grown: a stage a week, from 0 to 8. */
export function figStage(planted: string | null | undefined, now = Date.now()): number {
  const weeks = Math.floor((now - midnight(planted ?? '')) / WEEK);
  return Number.isNaN(weeks) ? 0 : Math.min(LAST_FIG_STAGE, Math.max(0, weeks));
}
