/*
 * Runs small models through `validateAnswer` to fix what happens to each kind of bad value: it is
 * dropped from its list or map, replaced by a default, or makes the record around it invalid. An
 * invalid part passes upwards until a list, a map or an optional field absorbs it. If nothing
 * does, the whole answer is rejected with an error.
 */
import { expect, test } from 'vitest';
import { mapOf, optional } from '#contract/model.ts';
import { validateAnswer } from './validatePart.ts';

test('keeps the valid records of a list unchanged, and rejects a response that is not a list', () => {
  const model = [{ id: 'text', at: 'time', note: 'text or null', user: { displayName: 'text' } }] as const;
  const sam = {
    id: 'a',
    at: '2026-05-01T20:00:00Z',
    note: null,
    user: { displayName: 'Sam', avatarUrl: null },
  };
  // Each of these fails for another reason: no item, not a record, a missing user, a user without
  // the required `displayName`, and a time that can't be parsed. `avatarUrl` isn't in the model,
  // but unlisted fields are kept.
  const odd = [null, 7, { ...sam, user: null }, { ...sam, user: {} }, { ...sam, at: 'soon' }];
  expect(validateAnswer([sam, ...odd], model)).toEqual([sam]);
  const sound = [sam];
  // `toBe` checks identity: a list without changes must come back as the same object, not as an
  // equal copy.
  expect(validateAnswer(sound, model)).toBe(sound);
  expect(() => validateAnswer({ error: 'No.' }, model)).toThrow('odd answer');
});

test('removes invisible characters from names, and uses the user name if nothing is left', () => {
  const model = [{ userName: 'name', displayName: 'name', petName: 'name or null' }] as const;
  const sent = [
    { userName: 'maya', displayName: 'Maya\u202e', petName: null },
    { userName: 'kofi', displayName: '\u200b\u200b', petName: '\u200bBo' },
    { userName: 'noor' },
  ];
  // Kofi's name is empty once it is cleaned, and Noor's is missing, which also becomes an empty
  // text. Both then take `userName`. `petName` has no such fallback, so it becomes null if it is
  // missing.
  expect(validateAnswer(sent, model)).toEqual([
    { userName: 'maya', displayName: 'Maya', petName: null },
    { userName: 'kofi', displayName: 'kofi', petName: 'Bo' },
    { userName: 'noor', displayName: 'noor', petName: null },
  ]);
});

test('accepts a number as an id, and replaces a missing optional list with an empty one', () => {
  const model = [{ id: 'id', roles: optional([{ name: 'text' }]) }] as const;
  // A missing optional value becomes an empty list only if its model is a list. Other optional
  // values become null.
  expect(validateAnswer([{ id: 7 }, { id: 'a', roles: [{ name: 'Host' }] }], model)).toEqual([
    { id: '7', roles: [] },
    { id: 'a', roles: [{ name: 'Host' }] },
  ]);
});

test('removes invalid parts of a record, and keeps the rest', () => {
  const model = { poll: { options: [{ id: 'text' }] }, counts: mapOf('number') } as const;
  // The option with the null id is dropped from its list, and `porch` from its map, so neither
  // makes the answer invalid. The poll's own `id` stays, although the model doesn't mention it.
  const sent = { poll: { id: 'p', options: [{ id: 'a' }, { id: null }] }, counts: { sofa: 2, porch: null } };
  expect(validateAnswer(sent, model)).toEqual({
    poll: { id: 'p', options: [{ id: 'a' }] },
    counts: { sofa: 2 },
  });
});

test('replaces missing values with an empty text, 0 or false, even if the whole record is missing', () => {
  const model = {
    title: 'text or empty',
    entries: optional([{ title: 'text or empty', rating: optional('number') }]),
    totals: { files: 'number or 0', paused: 'flag' },
  } as const;
  const empty = { title: '', entries: [], totals: { files: 0, paused: false } };
  // A missing record is checked as if it were `{}`. It is valid here because each of its fields
  // has a default.
  expect(validateAnswer({}, model)).toEqual(empty);
  expect(validateAnswer({ title: null, entries: null, totals: null }, model)).toEqual(empty);
  // The null entry is dropped, but `{}` becomes a record with defaults. In a list, null never
  // counts as an empty record.
  expect(
    validateAnswer({ title: 'Soup', entries: [null, {}], totals: { files: 2, paused: true } }, model),
  ).toEqual({
    title: 'Soup',
    entries: [{ title: '', rating: null }],
    totals: { files: 2, paused: true },
  });
});
