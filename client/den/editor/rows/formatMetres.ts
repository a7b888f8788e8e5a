/** Formats a length with a proper minus sign, and never as "−0.0". */
export const formatMetres = (value: number, digits: number): string =>
  (Number(value.toFixed(digits)) + 0).toFixed(digits).replace('-', '−');
