/**
 * Letters that Unicode normalization leaves as they are, with their plain forms. `ς` is the form of `σ` at the end of a
 * word, but the user may still be typing the word.
 */
const PLAIN: Readonly<Record<string, string>> = { ı: 'i', ß: 'ss', ø: 'o', ł: 'l', ς: 'σ' };

/** Removes accents and capitals for comparisons: `jose` matches José, and `ip` matches the start of İpek. */
export function foldText(text: string): string {
  // A shortcut for texts in plain ASCII, which almost all are. Thousands are converted while someone is typing.
  if (!/[\u0080-\uffff]/.test(text)) return text.toLowerCase();
  return text
    .normalize('NFKD')
    .replace(/[\u0300-\u036f]/g, '')
    .toLowerCase()
    .replace(/[ıßøłς]/g, letter => PLAIN[letter] ?? letter);
}

/** Prepares a text for being searched. People type "the sofa", but the channel is called `the-sofa`. */
export const foldWords = (text: string): string => foldText(text).replace(/[-_]/g, ' ');

/** Prepares a search text. Removes a leading `@` or `#`, which people may type before a name. */
export const foldSearch = (typed: string): string => foldWords(typed.trim().replace(/^[@#]/, ''));

/** Returns a function that returns true if at least one of several texts contains the search text. */
export function createTextFilter(search: string): (...texts: readonly string[]) => boolean {
  const wanted = foldSearch(search);
  return (...texts) => texts.some(text => foldWords(text).includes(wanted));
}
