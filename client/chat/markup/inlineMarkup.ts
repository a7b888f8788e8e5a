import type { Leaf, Piece, Style } from './pieces.ts';

type Kind = Style | 'code';

/**
 * In their order of precedence. Each pattern captures what stands between the marks: code is drawn as typed, and the
 * markup applies again inside all others.
 */
export const MARKUP_RULES: readonly { readonly kind: Kind; readonly pattern: RegExp }[] = [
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
export function parseInline(text: string, leaf: Leaf): readonly Piece[] {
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
