const WEEK = 7 * 24 * 60 * 60 * 1000;
export const LAST_FIG_STAGE = 8;

/** Returns a date as text, in this device's time zone. Fig trees store the day they were planted in this format. */
export function localDateText(date = new Date()): string {
  const twoDigits = (value: number) => `${value}`.padStart(2, '0');
  const year = `${date.getFullYear()}`.padStart(4, '0');
  return `${year}-${twoDigits(date.getMonth() + 1)}-${twoDigits(date.getDate())}`;
}

const midnight = (day: string) => Date.parse(`${day}T00:00`);

export const isPlantingDay = (value: unknown): boolean =>
  typeof value === 'string' && /^\d{4}-\d\d-\d\d$/.test(value) && !Number.isNaN(midnight(value));

/** Returns how far a fig tree has grown: one stage a week, from 0 to 8. */
export function figStage(planted: string | null | undefined, now = Date.now()): number {
  const weeks = Math.floor((now - midnight(planted ?? '')) / WEEK);
  return Number.isNaN(weeks) ? 0 : Math.min(LAST_FIG_STAGE, Math.max(0, weeks));
}
