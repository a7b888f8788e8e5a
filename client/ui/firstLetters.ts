/** What stands in for a missing picture. Splits by character, so that an emoji in a name stays whole. */
export const firstLetters = (name: string): string => [...name].slice(0, 2).join('').toUpperCase();
