/**
 * Removes the gap in the middle of a six-digit code. Apps show such codes in two halves, and some
 * people type them that way.
 */
export const normalizeCode = (text: string): string => text.trim().replace(/^(\d{3})[\s-]+(\d{3})$/, '$1$2');
