/** `#rgb` or `#rrggbb`, as people choose colours. Any other text could have a style sheet load something from anywhere. */
export const isColor = (value: unknown): value is string =>
  typeof value === 'string' && /^#(?:[\da-f]{3}|[\da-f]{6})$/i.test(value);
