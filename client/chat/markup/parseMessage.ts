import { LINK, splitTrailingPunctuation } from '#parts/links/links.ts';
import { MENTION } from '#rules/text/mentions.ts';
import { replaceEmoticons } from './emoji.ts';

/** Markup that can contain more markup. */
type Style = 'spoiler' | 'strike' | 'bold' | 'underline' | 'emphasis';

/** A part of a message's text. Plain text is shown as it is, including line breaks and spaces. */
export type Piece =
  | string
  | { readonly kind: 'link'; readonly url: string }
  | { readonly kind: 'mention'; readonly name: string }
  | { readonly kind: 'code'; readonly text: string }
  | { readonly kind: Style | 'quote'; readonly inner: readonly Piece[] };

/** Splits text without markup into pieces, such as mentions. */
type PlainTextParser = (text: string) => readonly Piece[];

type Kind = Style | 'code';

/** Converts text without markup, and the text of code. Called in reading order. */
type TextConverter = { readonly parsePlainText: PlainTextParser; readonly asTyped: (text: string) => string };

/**
 * In order of precedence. Each pattern captures the text between the marks. Code is shown as typed. All
 * others can contain more markup.
 */
const MARKUP_RULES: readonly { readonly kind: Kind; readonly mark: string; readonly pattern: RegExp }[] = [
  { kind: 'code', mark: '`', pattern: /`([^`\r\n]+)`/g },
  { kind: 'spoiler', mark: '||', pattern: /\|\|([\s\S]+?)\|\|/g },
  { kind: 'strike', mark: '~~', pattern: /~~([\s\S]+?)~~/g },
  { kind: 'bold', mark: '**', pattern: /\*\*([\s\S]+?)\*\*/g },
  { kind: 'underline', mark: '__', pattern: /__([\s\S]+?)__/g },
  { kind: 'emphasis', mark: '*', pattern: /\*([^\s*][\s\S]*?)\*/g },
  // Names such as snake_case_words stay plain.
  { kind: 'emphasis', mark: '_', pattern: /(?<![\p{L}\p{N}]\p{M}*)_([^\s_][\s\S]*?)_(?![\p{L}\p{N}])/gu },
];

function findMatch(pattern: RegExp, text: string, from: number): RegExpExecArray | null {
  pattern.lastIndex = from;
  return pattern.exec(text);
}

/** Splits a text into marked and plain pieces. `converter` converts the plain text. */
function parseInline(text: string, converter: TextConverter): readonly Piece[] {
  const pieces: Piece[] = [];
  // Keeps each rule's next match until the text before it is parsed. Searching for all of them again after every piece
  // would freeze the page on a long message full of marks.
  const next = MARKUP_RULES.map(({ kind, pattern }) => ({
    kind,
    pattern,
    match: findMatch(pattern, text, 0),
  }));
  let from = 0;
  for (;;) {
    let first: { readonly kind: Kind; readonly match: RegExpExecArray } | undefined;
    for (const rule of next) {
      if (rule.match && rule.match.index < from) rule.match = findMatch(rule.pattern, text, from);
      if (rule.match && (!first || rule.match.index < first.match.index)) {
        first = { kind: rule.kind, match: rule.match };
      }
    }
    const end = first?.match.index ?? text.length;
    if (end > from) pieces.push(...converter.parsePlainText(text.slice(from, end)));
    if (!first) return pieces;

    const [marked, inner = ''] = first.match;
    pieces.push(
      first.kind === 'code'
        ? { kind: 'code', text: converter.asTyped(inner) }
        : { kind: first.kind, inner: parseInline(inner, converter) },
    );
    from = end + marked.length;
  }
}

const QUOTE_LINE = /^>\s/;

const isText = (piece: Piece) => piece !== '';

export const withEmoji: PlainTextParser = text => [replaceEmoticons(text)];

export const withMentions: PlainTextParser = text =>
  text
    .split(MENTION)
    .map((part, index): Piece => (index % 2 ? { kind: 'mention', name: part } : replaceEmoticons(part)))
    .filter(isText);

/** Placeholder for a link while the markup around it is parsed. Users can't type this character. */
const LINK_PLACEHOLDER = '\0';

/** Returns the marks, such as `**`, that a text has opened but not closed. The same mark after a link would close them. */
const findOpenMarks = (text: string): readonly string[] =>
  MARKUP_RULES.filter(({ mark, pattern }) => {
    const end = LINK_PLACEHOLDER + mark;
    return !(text.replaceAll(mark + mark, '') + end).replace(pattern, '').endsWith(end);
  }).map(({ mark }) => mark);

/**
 * Removes marks from the end of a link if they close markup opened before it. Other links that end with
 * these characters stay whole.
 */
function cutClosingMarks(link: string, before: string): string {
  const open = new Set(findOpenMarks(before));
  let url = link;
  for (;;) {
    const closing = [...open].find(mark => url.endsWith(mark));
    if (!closing) return url;
    open.delete(closing);
    url = url.slice(0, -closing.length);
  }
}

/**
 * Lines that start with `> ` are quotes, and consecutive ones form one quote. A link ends the quote,
 * unless it is inside other markup, such as bold text.
 */
function parseQuotes(text: string, converter: TextConverter): readonly Piece[] {
  if (!/(^|\n)> /.test(text)) return parseInline(text, converter);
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
    const link = shown.indexOf(LINK_PLACEHOLDER);
    const endsAtLink = link >= 0 && findOpenMarks(shown.slice(0, link)).length === 0;
    add(true, endsAtLink ? shown.slice(0, link) : shown);
    if (endsAtLink) add(false, shown.slice(link));
  }
  return runs.flatMap(({ isQuote, lines }): readonly Piece[] => {
    const inner = parseInline(lines.join('\n'), converter);
    return isQuote ? [{ kind: 'quote', inner }] : inner;
  });
}

/** Parses the markup of a message. Links can't contain markup. */
export function parseMessage(content: string, parsePlainText: PlainTextParser): readonly Piece[] {
  const links: string[] = [];
  let before = '';
  for (const [index, part] of content.replaceAll(LINK_PLACEHOLDER, '').split(LINK).entries()) {
    if (index % 2 === 0) before += part;
    else {
      const { url } = splitTrailingPunctuation(part);
      const link = cutClosingMarks(url, before);
      links.push(link);
      before += LINK_PLACEHOLDER + part.slice(link.length);
    }
  }
  // Links are restored in the order in which they were replaced.
  let next = 0;
  const getNextLink = () => links[next++] ?? '';
  return parseQuotes(before, {
    asTyped: text => text.replaceAll(LINK_PLACEHOLDER, getNextLink),
    parsePlainText: text =>
      text.split(LINK_PLACEHOLDER).flatMap((part, index): readonly Piece[] => {
        const plain = part === '' ? [] : parsePlainText(part);
        return index === 0 ? plain : [{ kind: 'link', url: getNextLink() }, ...plain];
      }),
  });
}
