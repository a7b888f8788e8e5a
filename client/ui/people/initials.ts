const characters = new Intl.Segmenter();

/** Returns the first characters as people see them: an emoji, or a syllable with its vowel sign, counts as one. */
export const getFirstCharacters = (text: string, count = 1): string =>
  Array.from(characters.segment(text), ({ segment }) => segment)
    .slice(0, count)
    .join('');

/** Returns the initials shown instead of a missing picture. */
export const initials = (name: string, count = 2): string => getFirstCharacters(name, count).toUpperCase();

/** Returns the initials of the first two words of a name. */
export const getWordInitials = (name: string): string =>
  name
    .split(/\s+/)
    .filter(Boolean)
    .slice(0, 2)
    .map(word => initials(word, 1))
    .join('') || '?';
