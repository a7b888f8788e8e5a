/** A code as it was given out: apps show one of six digits in two halves, and so it is typed. */
export const typedCode = (text: string): string => text.trim().replace(/^(\d{3})[\s-]+(\d{3})$/, '$1$2');
