/*
 * Pins down how typed text becomes what readers see: the pieces the message parser makes, the
 * links taken for previews, and how addresses are cut and displayed. The parser's cases go through
 * `written`, which flattens nested pieces into one line, so a table row can state the expected
 * nesting as plain text. The other tests compare returned values directly.
 */
import { expect, it } from 'vitest';
import { formatAddress, splitTrailingPunctuation } from '#parts/links/links.ts';
import { extractLinks } from './extractLinks.ts';
import type { Piece } from './parseMessage.ts';
import { parseMessage, withMentions } from './parseMessage.ts';

/** Writes each piece as `kind(inner)`, and plain text as it is. */
const written = (pieces: readonly Piece[]): string =>
  pieces
    .map(piece => {
      if (typeof piece === 'string') return piece;
      // Calls itself for nested pieces, so bold text around code comes out as `bold(code(both))`.
      if ('inner' in piece) return `${piece.kind}(${written(piece.inner)})`;
      // Without `inner`, the piece is a link, code or a mention, told apart by the property that
      // holds its text.
      return `${piece.kind}(${'url' in piece ? piece.url : 'text' in piece ? piece.text : piece.name})`;
    })
    .join('');

it.each([
  ['**bold** plain *leaning*', 'bold(bold) plain emphasis(leaning)'],
  ['a*b*c', 'aemphasis(b)c'],
  ['snake_case_name stays, _this_ leans', 'snake_case_name stays, emphasis(this) leans'],
  ['привет_мир_да, _так_', 'привет_мир_да, emphasis(так)'],
  ['राजी_गांधी_जी ❤️_yes_', 'राजी_गांधी_जी ❤️emphasis(yes)'],
  ['__under__ ~~gone~~ ||secret||', 'underline(under) strike(gone) spoiler(secret)'],
  ['`**as typed** @sam :)`', 'code(**as typed** @sam :))'],
  ['**`both`** ||a **b**||', 'bold(code(both)) spoiler(a bold(b))'],
  ['2 * 3 * 4, and **', '2 * 3 * 4, and **'],
  ['**two\nlines** `not\nthese`', 'bold(two\nlines) `not\nthese`'],
  ['**a**_b_', 'bold(a)emphasis(b)'],
  ['> said\nanswered', 'quote(said)answered'],
  ['>no blank', '>no blank'],
  ['one\n> two\n> **three**\nfour\nfive', 'onequote(two\nbold(three))four\nfive'],
  ['> see https://a.example/b now', 'quote(see )link(https://a.example/b) now'],
  ['(at https://a.example/b).', '(at link(https://a.example/b)).'],
  ['https://a.example/b_(c) **x**', 'link(https://a.example/b_(c)) bold(x)'],
  ['Https://a.example', 'link(Https://a.example)'],
  [
    '看https://a.example/b，很好。（https://b.example）',
    '看link(https://a.example/b)，很好。（link(https://b.example)）',
  ],
  ['انظر https://a.example/b؟', 'انظر link(https://a.example/b)؟'],
  ['https://a.example/_x_**y**', 'link(https://a.example/_x_**y**)'],
  [
    '||https://a.example|| **https://b.example/c_**',
    'spoiler(link(https://a.example)) bold(link(https://b.example/c_))',
  ],
  [
    '**see https://a.example**, `https://b.example`',
    'bold(see link(https://a.example)), code(https://b.example)',
  ],
  [
    '@sam_k, 2 * https://a.example/b* or _https://a.example/c_',
    'mention(sam_k), 2 * link(https://a.example/b*) or emphasis(link(https://a.example/c))',
  ],
  ['> a snake_case https://a.example/b_', 'quote(a snake_case )link(https://a.example/b_)'],
  ['> **https://a.example**', 'quote(bold(link(https://a.example)))'],
  ['@Sam, ask a@b.example', 'mention(Sam), ask a@b.example'],
  ['谢谢@sam啊 @नीलम!', '谢谢mention(sam)啊 mention(नीलम)!'],
  [':) :) x:) :):) </3 <3', '🙂 🙂 x:) :):) 💔 ❤️'],
])('parses %j', (typed, expected) => {
  expect(written(parseMessage(typed, withMentions))).toBe(expected);
});

it('parses a long message full of marks without delay', () => {
  // No `_` here can close, because a letter follows each one, so a search for that rule reads to
  // the end in vain. Repeating it after every piece would be very slow.
  const pieces = parseMessage('_a `b` ||c '.repeat(3_000), withMentions);
  // Counts top-level code only. Each spoiler runs from the `||` of one repeat to that of the next
  // and swallows the code between them, so 3,000 repeats leave 1,500.
  expect(pieces.filter(piece => typeof piece === 'object' && piece.kind === 'code')).toHaveLength(1_500);
});

it.each([
  ['https://a.example/b).', 'https://a.example/b', ').'],
  ['https://a.example/(b)', 'https://a.example/(b)', ''],
  ['https://a.example/(b)).', 'https://a.example/(b)', ').'],
  ['https://a.example/b…”»', 'https://a.example/b', '…”»'],
  ['https://a.example/b]}>"\'?!', 'https://a.example/b', ']}>"\'?!'],
])('separates the link in %s from the punctuation after it', (text, url, trailing) => {
  // The URL must be a prefix of the text, because `parseMessage` uses its length to find what
  // follows the link.
  expect(splitTrailingPunctuation(text)).toEqual({ url, trailing });
});

it('takes the first distinct links for previews, but none from spoilers or code', () => {
  const text =
    '||http://hidden.example|| `http://code.example` **http://a.example**, http://a.example http://a.example! HTTP://b.example > http://c.example http://d.example http://e.example';
  expect(extractLinks(text)).toEqual([
    'http://a.example',
    'HTTP://b.example',
    'http://c.example',
    'http://d.example',
  ]);
});

it('encodes characters that reverse the writing direction, so that a URL cannot look like another one', () => {
  // U+202E is E2 80 AE in UTF-8. Left as it is, it would make `moc.knab` read as `bank.com`.
  expect(formatAddress('https://evil.example/\u202emoc.knab')).toBe('https://evil.example/%E2%80%AEmoc.knab');
  expect(formatAddress('https://مثال.example/سؤال')).toBe('https://مثال.example/سؤال');
});
