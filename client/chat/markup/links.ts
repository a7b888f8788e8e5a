/** Finds links for their previews. Only those written in lower case are drawn as links. */
const URL_PATTERN = /https?:\/\/[^\s<]+/gi;

const ALWAYS_TRAILING = /[.,!?;:\]}>"']/;

/** The full stop or bracket after a link is the sentence's. A bracket that the link itself opened stays with it. */
export function splitTrailingPunctuation(text: string): { readonly url: string; readonly trailing: string } {
  const firstBracket = text.indexOf('(');
  let end = text.length;
  while (end > 0) {
    const last = text.charAt(end - 1);
    const isUnopened = last === ')' && (firstBracket < 0 || firstBracket >= end);
    if (!isUnopened && !ALWAYS_TRAILING.test(last)) break;
    end -= 1;
  }
  return { url: text.slice(0, end), trailing: text.slice(end) };
}

/** The first distinct links of a text, for their previews. */
export function extractLinks(text: string, limit = 4): readonly string[] {
  const links = new Set<string>();
  for (const [match] of text.matchAll(URL_PATTERN)) {
    if (links.size >= limit) break;
    const { url } = splitTrailingPunctuation(match);
    if (url) links.add(url);
  }
  return [...links];
}
