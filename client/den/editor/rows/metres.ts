/** A length as people read it, never "−0.0". */
export const metres = (value: number, digits: number): string =>
  (Number(value.toFixed(digits)) + 0).toFixed(digits).replace('-', '−');
