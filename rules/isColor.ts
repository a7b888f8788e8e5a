/** Accepts `#rgb` and `#rrggbb`. Any other text could make a style sheet load something from anywhere. */
export const isColor = (value: unknown): value is string =>
  typeof value === 'string' && /^#(?:[\da-f]{3}|[\da-f]{6})$/i.test(value);
