import { LINK, splitTrailingPunctuation } from '#parts/links/links.ts';
import { MENTION } from '#rules/text/mentions.ts';
import { replaceEmoticons } from './emoji.ts';

/** Markup inside of which markup applies again. */
type Style = 'spoiler' | 'strike' | 'bold' | 'underline' | 'emphasis';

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

/** What becomes of the text between the marks, in its order. */
type Drawing = { readonly leaf: Leaf; readonly asTyped: (text: string) => string };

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
  { kind: 'emphasis', pattern: /(?<![\p{L}\p{N}]\p{M}*)_([^\s_][\s\S]*?)_(?![\p{L}\p{N}])/gu },
];

function matchFrom(pattern: RegExp, text: string, from: number): RegExpExecArray | null {
  pattern.lastIndex = from;
  return pattern.exec(text);
}

/** The marked stretches of a text, and what `leaf` makes of the plain text around and inside them. */
function parseInline(text: string, draw: Drawing): readonly Piece[] {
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
    if (end > from) pieces.push(...draw.leaf(text.slice(from, end)));
    if (!first) return pieces;

    const [marked, inner = ''] = first.match;
    pieces.push(
      first.kind === 'code'
        ? { kind: 'code', text: draw.asTyped(inner) }
        : { kind: first.kind, inner: parseInline(inner, draw) },
    );
    from = end + marked.length;
  }
}

const QUOTE_LINE = /^>\s/;

const isText = (piece: Piece) => piece !== '';

export const withEmoji: Leaf = text => [replaceEmoticons(text)];

export const withMentions: Leaf = text =>
  text
    .split(MENTION)
    .map((part, index): Piece => (index % 2 ? { kind: 'mention', name: part } : replaceEmoticons(part)))
    .filter(isText);

/** Stands for a link while the markup around it is read. Nobody can type it. */
const HELD_LINK = '\0';
const MARKS = ['||', '~~', '**', '__', '`', '*', '_'] as const;

/** The marks that a text has opened and not closed again. */
const openMarks = (text: string): readonly string[] =>
  MARKS.filter(mark => {
    const others = mark === '*' || mark === '_' ? text.replaceAll(mark + mark, '') : text;
    return others.split(mark).length % 2 === 0;
  });

/** A link's end without the marks that close what was opened before it. Links that merely end so stay whole. */
function cutClosingMarks(link: string, before: string): string {
  const open = new Set(openMarks(before));
  let url = link;
  for (;;) {
    const closing = [...open].find(mark => url.endsWith(mark));
    if (!closing) return url;
    open.delete(closing);
    url = url.slice(0, -closing.length);
  }
}

/**
 * Lines that begin with `> ` are quoted; neighbouring ones belong to one quote. A link ends it, unless it stands between
 * marks.
 */
function parseQuotes(text: string, draw: Drawing): readonly Piece[] {
  if (!/(^|\n)> /.test(text)) return parseInline(text, draw);
  const runs: { readonly isQuote: boolean; readonly lines: string[] }[] = [];
  const add = (isQuote: boolean, line: string) => {
    const last = runs.at(-1);
    if (last?.isQuote === isQuote) last.lines.push(line);
    else runs.push({ isQuote, lines: [line] });
  };
  for (const line of text.split('\n')) {
    if (!QUOTE_LINE.test(line)) {
      add(false, line);
      continue;
    }
    const shown = line.slice(2);
    const link = shown.indexOf(HELD_LINK);
    const endsAtLink = link >= 0 && openMarks(shown.slice(0, link)).length === 0;
    add(true, endsAtLink ? shown.slice(0, link) : shown);
    if (endsAtLink) add(false, shown.slice(link));
  }
  return runs.flatMap(({ isQuote, lines }): readonly Piece[] => {
    const inner = parseInline(lines.join('\n'), draw);
    return isQuote ? [{ kind: 'quote', inner }] : inner;
  });
}

/** Reads the markup of a message. Inside a link no markup is looked for. */
export function parseMessage(content: string, leaf: Leaf): readonly Piece[] {
  const links: string[] = [];
  let before = '';
  for (const [index, part] of content.replaceAll(HELD_LINK, '').split(LINK).entries()) {
    if (index % 2 === 0) before += part;
    else {
      const { url } = splitTrailingPunctuation(part);
      const link = cutClosingMarks(url, before);
      links.push(link);
      before += HELD_LINK + part.slice(link.length);
    }
  }
  // They come out in the order in which they went in.
  let next = 0;
  const takeLink = () => links[next++] ?? '';
  return parseQuotes(before, {
    asTyped: text => text.replaceAll(HELD_LINK, takeLink),
    leaf: text =>
      text.split(HELD_LINK).flatMap((part, index): readonly Piece[] => {
        const plain = part === '' ? [] : leaf(part);
        return index === 0 ? plain : [{ kind: 'link', url: takeLink() }, ...plain];
      }),
  });
}
