/** What stands in for a missing picture: the first two characters, an emoji being one. */
export const initials = (name: string): string => [...name].slice(0, 2).join('').toUpperCase();

/** The first letters of the first two words, for the small faces of voters and destinations. */
export const wordInitials = (name: string): string =>
  initials(
    name
      .split(/\s+/)
      .map(word => [...word][0])
      .join(''),
  );
