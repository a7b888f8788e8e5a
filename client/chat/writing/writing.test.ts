/*
 * Tests the functions that compute edits and suggestions from plain strings, without a text field.
 * Most cases write the text with its selection or caret marked in it: `read` turns that into
 * positions, and `after` applies the resulting edit and marks the new selection the same way. So
 * one expected string checks both the text and the caret.
 */
import { expect, it } from 'vitest';
import type { PublicUser } from '#contract/people/session.ts';
import { autoReplaceEmoticons, type Edit, quoteLine, wrapSelection } from '../writing/edits.ts';
import { findCompletion, getEdit, matchMusicCommands } from '../writing/suggestions.ts';

/** Parses a text with its selection in brackets, or its caret as `|`. */
function read(marked: string) {
  // Each mark shifts the later ones by one, so their count is subtracted: the brackets in `a
  // [word] here` are at 2 and 7, which gives 2 and 6. A single `|` sets both ends.
  const [from = 0, to = from] = [...marked.matchAll(/[[\]|]/g)].map(({ index }, before) => index - before);
  return { text: marked.replace(/[[\]|]/g, ''), selection: [from, to] as const };
}

function after(text: string, edit: Edit | null): string {
  if (!edit) return 'nothing';
  const changed = text.slice(0, edit.from) + edit.insert + text.slice(edit.to);
  const [from, to] = edit.select;
  if (from === to) return `${changed.slice(0, from)}|${changed.slice(from)}`;
  return `${changed.slice(0, from)}[${changed.slice(from, to)}]${changed.slice(to)}`;
}

it.each([
  ['a [word] here', 'a *_[word]_* here'],
  ['at the end|', 'at the end*_|_*'],
])('puts marks around %s', (marked, expected) => {
  const { text, selection } = read(marked);
  expect(after(text, wrapSelection(text, selection, '*_', '_*'))).toBe(expected);
});

it.each([
  ['one\ntw|o', 'one\n> tw|o'],
  ['|\none', '> |\none'],
])('quotes the line with the caret in %j', (marked, expected) => {
  const { text, selection } = read(marked);
  expect(after(text, quoteLine(text, selection))).toBe(expected);
});

// Backticks count only in the caret's own line: one before the caret means code, two mean the code
// has ended. `x:)` stays because the whole run of characters up to the caret is looked up.
it.each([
  [':)|', '🙂|'],
  ['so :D| it is', 'so 😃| it is'],
  ['x:)|', 'nothing'],
  [':( but :)|', ':( but 🙂|'],
  ['`if a <3|', 'nothing'],
  ['`a` <3|', '`a` ❤️|'],
  ['`a\n<3|', '`a\n❤️|'],
  ['|:)', 'nothing'],
])('replaces emoticons with emoji: %s', (marked, expected) => {
  const { text, selection } = read(marked);
  expect(after(text, autoReplaceEmoticons(text, selection[0]))).toBe(expected);
});

const members = ['Maya', 'Rosanna', 'Samira', 'Sam', 'Anna', 'Eve', 'DJ'].map(
  displayName =>
    ({
      id: displayName,
      userName: displayName.toLowerCase(),
      displayName,
      isBot: displayName === 'DJ',
    }) as PublicUser,
);

it.each([
  ['@|', 'everyone Maya Rosanna Samira Sam Anna Eve', '@everyone |'],
  ['hi @SAM| there', 'Sam Samira', 'hi @sam | there'],
  ['thanks @eve|', 'Eve everyone', 'thanks @eve |'],
  ['@ann|', 'Rosanna Anna', '@rosanna |'],
  ['hey @ma|ya, are you in', 'Maya', 'hey @maya |, are you in'],
  ['@ma|there', 'Maya', '@maya |there'],
  ['@dj|', 'nothing', ''],
  ['me@sam|', 'nothing', ''],
  ['/p| x', 'play pause', '/play |'],
  ['say /p|', 'nothing', ''],
])('completes %s', (marked, expected, picked) => {
  const { text, selection } = read(marked);
  const completion = findCompletion(text, selection[0], members);
  expect(completion?.choices.map(({ id }) => id).join(' ') ?? 'nothing').toBe(expected);
  const first = completion?.choices[0];
  if (completion && first) expect(after(text, getEdit(completion, first))).toBe(picked);
});

it('suggests at most eight members, including the one with exactly the typed name', () => {
  // All twenty match `may` and come before May in the list, so she is found only if exact names
  // are moved up before the list is cut.
  const crowd = Array.from({ length: 20 }, (_, id) => ({ ...members[0], id: `${id}` }) as PublicUser);
  const may = { userName: 'may_23', displayName: 'May', id: 'May' } as PublicUser;
  const choices = findCompletion('@may', 4, [...crowd, may])?.choices;
  expect([choices?.length, choices?.[0]?.id]).toEqual([8, 'May']);
});

it('suggests no one if emphasis ends after a mention, so that Enter sends the message', () => {
  const maya = { userName: 'maya', displayName: 'Maya Chen' } as PublicUser;
  expect(findCompletion('_thanks @maya_', 14, [maya])).toBeNull();
});

// A command counts once even if several of its words match, as `dc` and `disconnect` do for `d`.
// For `n`, the alias `next` finds `skip`.
it.each([
  ['', 9],
  ['n', 2],
  ['d', 1],
  ['PL', 1],
])('finds the commands that start with "%s"', (prefix, count) => {
  expect(matchMusicCommands(prefix)).toHaveLength(count);
});

// `/s` is an alias of `skip`, but `stop` starts with it too, so it isn't complete.
it.each([
  ['/skip|', true],
  ['/dc|', true],
  ['/ski|', false],
  ['/s|', false],
  ['/play|', false],
  ['/skip| twice', false],
])('knows whether %s is a complete command, which Enter sends', (marked, isWritten) => {
  const { text, selection } = read(marked);
  expect(findCompletion(text, selection[0], members)).toMatchObject({ isWritten });
});
