const characters = new Intl.Segmenter();

/** What stands in for a missing picture: the first characters as people see them, an emoji being one. */
export const initials = (name: string, count = 2): string =>
  Array.from(characters.segment(name), ({ segment }) => segment)
    .slice(0, count)
    .join('')
    .toUpperCase();
