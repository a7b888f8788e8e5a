const characters = new Intl.Segmenter();

/** The first characters of a text as people see them, an emoji or a syllable with its vowel sign being one. */
export const firstCharacters = (text: string, count = 1): string =>
  Array.from(characters.segment(text), ({ segment }) => segment)
    .slice(0, count)
    .join('');

/** What stands in for a missing picture. */
export const initials = (name: string, count = 2): string => firstCharacters(name, count).toUpperCase();
