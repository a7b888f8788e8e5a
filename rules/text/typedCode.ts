/** Returns a code as it was sent. Apps show six digits in two halves, and some people type them that way. */
export const normalizeCode = (text: string): string => text.trim().replace(/^(\d{3})[\s-]+(\d{3})$/, '$1$2');
