/**
 * Skips false, undefined and empty names, so conditions can be passed inline.
 */
export const joinClasses = (...names: (string | false | undefined)[]): string =>
  names.filter(Boolean).join(' ');
