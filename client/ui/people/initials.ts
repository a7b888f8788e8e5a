/** What stands in for a missing picture: the first two characters, an emoji being one. */
export const initials = (name: string): string => [...name].slice(0, 2).join('').toUpperCase();
