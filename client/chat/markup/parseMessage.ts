import { replaceEmoticons } from './emoticons.ts';
import { parseInline } from './inlineMarkup.ts';
import { splitTrailingPunctuation } from './links.ts';
import type { Leaf, Piece } from './pieces.ts';

const LINK = /(https?:\/\/[^\s<]+)/;
const MENTION = /(@[A-Za-z0-9_]+)/;
const QUOTE_LINE = /^>\s/;

const isText = (piece: Piece) => piece !== '';

export const withEmoji: Leaf = text => [replaceEmoticons(text)];

export const withMentions: Leaf = text =>
  text
    .split(MENTION)
    .map(
      (part, index): Piece => (index % 2 ? { kind: 'mention', name: part.slice(1) } : replaceEmoticons(part)),
    )
    .filter(isText);

/** Lines that begin with `> ` are quoted; neighbouring ones belong to one quote. */
function parseQuotes(text: string, leaf: Leaf): readonly Piece[] {
  if (!/(^|\n)> /.test(text)) return parseInline(text, leaf);
  const runs: { readonly isQuote: boolean; readonly lines: string[] }[] = [];
  for (const line of text.split('\n')) {
    const isQuote = QUOTE_LINE.test(line);
    const shown = isQuote ? line.slice(2) : line;
    const last = runs.at(-1);
    if (last?.isQuote === isQuote) last.lines.push(shown);
    else runs.push({ isQuote, lines: [shown] });
  }
  return runs.flatMap(({ isQuote, lines }): readonly Piece[] => {
    const inner = parseInline(lines.join('\n'), leaf);
    return isQuote ? [{ kind: 'quote', inner }] : inner;
  });
}

/** Reads the markup of a message. Links come first: no markup reaches across one. */
export function parseMessage(content: string, leaf: Leaf): readonly Piece[] {
  return content.split(LINK).flatMap((part, index): readonly Piece[] => {
    if (index % 2 === 0) return parseQuotes(part, leaf);
    const { url, trailing } = splitTrailingPunctuation(part);
    return [{ kind: 'link', url } as const, trailing].filter(isText);
  });
}
