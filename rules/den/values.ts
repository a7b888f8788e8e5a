/** Checks for single values of a den, which can come from anywhere. */

export const isRecord = (value: unknown): value is Readonly<Record<string, unknown>> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

export const isSixDigitColor = (value: unknown): boolean =>
  typeof value === 'string' && /^#[\da-f]{6}$/i.test(value);

export const isWithin = (value: unknown, lowest: number, highest: number): value is number =>
  typeof value === 'number' && Number.isFinite(value) && value >= lowest && value <= highest;

export const isQuarterTurn = (value: unknown): boolean => isWithin(value, 0, 3) && Number.isInteger(value);

export const isTextUpTo = (longest: number, value: unknown): boolean =>
  typeof value === 'string' && value.length <= longest;

/** Optional fields that are null count as missing. */
export const isAbsentOr = (check: (value: unknown) => boolean, value: unknown): boolean =>
  value === undefined || value === null || check(value);

export const isFlag = (value: unknown): boolean => typeof value === 'boolean';
