import { replaceEmoticons } from './emoji.ts';
import { splitTrailingPunctuation } from './links.ts';

/** Markup inside of which markup applies again. */
export type Style = 'spoiler' | 'strike' | 'bold' | 'underline' | 'emphasis';

/** What a message's text consists of. Plain text is shown as it is, line breaks and blanks included. */
export type Piece =
  | string
  | { readonly kind: 'link'; readonly url: string }
  | { readonly kind: 'mention'; readonly name: string }
  | { readonly kind: 'code'; readonly text: string }
  | { readonly kind: Style | 'quote'; readonly inner: readonly Piece[] };

/** Cuts text in which no more markup is to be found. */
export type Leaf = (text: string) => readonly Piece[];

type Kind = Style | 'code';

/**
 * In their order of precedence. Each pattern captures what stands between the marks: code is drawn as typed, and the
 * markup applies again inside all others.
 */
const MARKUP_RULES: readonly { readonly kind: Kind; readonly pattern: RegExp }[] = [
  { kind: 'code', pattern: /`([^`\r\n]+)`/g },
  { kind: 'spoiler', pattern: /\|\|([\s\S]+?)\|\|/g },
  { kind: 'strike', pattern: /~~([\s\S]+?)~~/g },
  { kind: 'bold', pattern: /\*\*([\s\S]+?)\*\*/g },
  { kind: 'underline', pattern: /__([\s\S]+?)__/g },
  { kind: 'emphasis', pattern: /\*([^\s*][\s\S]*?)\*/g },
  // Names such as snake_case_words stay plain.
  { kind: 'emphasis', pattern: /(?<![A-Za-z0-9])_([^\s_][\s\S]*?)_(?![A-Za-z0-9])/g },
];

function matchFrom(pattern: RegExp, text: string, from: number): RegExpExecArray | null {
  pattern.lastIndex = from;
  return pattern.exec(text);
}

/** The marked stretches of a text, and what `leaf` makes of the plain text around and inside them. */
function parseInline(text: string, leaf: Leaf): readonly Piece[] {
  const pieces: Piece[] = [];
  // Each rule's next match is kept until the text before it is done: looking for all of them again after every
  // stretch would let one long message full of marks stop the page.
  const next = MARKUP_RULES.map(({ kind, pattern }) => ({
    kind,
    pattern,
    match: matchFrom(pattern, text, 0),
  }));
  let from = 0;
  for (;;) {
    let first: { readonly kind: Kind; readonly match: RegExpExecArray } | undefined;
    for (const rule of next) {
      if (rule.match && rule.match.index < from) rule.match = matchFrom(rule.pattern, text, from);
      if (rule.match && (!first || rule.match.index < first.match.index)) {
        first = { kind: rule.kind, match: rule.match };
      }
    }
    const end = first?.match.index ?? text.length;
    if (end > from) pieces.push(...leaf(text.slice(from, end)));
    if (!first) return pieces;

    const [marked, inner = ''] = first.match;
    pieces.push(
      first.kind === 'code'
        ? { kind: 'code', text: inner }
        : { kind: first.kind, inner: parseInline(inner, leaf) },
    );
    from = end + marked.length;
  }
}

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
