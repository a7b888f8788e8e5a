/** Letters that no accent can be taken from, and the `ς` that a word ends with, though one may type on. */
const PLAIN: Readonly<Record<string, string>> = { ı: 'i', ß: 'ss', ø: 'o', ł: 'l', ς: 'σ' };

/** A text as it is compared, without accents and capitals: `jose` names José, and `ip` is the start of İpek. */
export function foldText(text: string): string {
  // Nearly all are of this kind, and thousands are folded while one types.
  if (!/[\u0080-\uffff]/.test(text)) return text.toLowerCase();
  return text
    .normalize('NFKD')
    .replace(/[\u0300-\u036f]/g, '')
    .toLowerCase()
    .replace(/[ıßøłς]/g, letter => PLAIN[letter] ?? letter);
}

/** A text in which something is searched: one looks for "the sofa", and the channel is called `the-sofa`. */
export const foldWords = (text: string): string => foldText(text).replace(/[-_]/g, ' ');

/** What is searched there, also with the mark that stands before people and channels. */
export const foldSearch = (typed: string): string => foldWords(typed.trim().replace(/^[@#]/, ''));

/** Whether one of several texts holds what is searched for. */
export function finder(search: string): (...texts: readonly string[]) => boolean {
  const wanted = foldSearch(search);
  return (...texts) => texts.some(text => foldWords(text).includes(wanted));
}
