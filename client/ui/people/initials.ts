const characters = new Intl.Segmenter();

/** Returns the first characters as people see them: an emoji, or a syllable with its vowel sign, counts as one. */
export const getFirstCharacters = (text: string, count = 1): string =>
  Array.from(characters.segment(text), ({ segment }) => segment)
    .slice(0, count)
    .join('');

/** Returns the initials shown instead of a missing picture. */
export const initials = (name: string, count = 2): string => getFirstCharacters(name, count).toUpperCase();
