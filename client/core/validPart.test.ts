/*
 * Checks how an answer is compared with `like`, a sample of its shape, and tidied up by it. Odd
 * records disappear from lists, gaps are filled with empty values where the sample allows that,
 * and an answer that is no list where one is expected throws.
 */
import { expect, test } from 'vitest';
import { validAnswer } from './validPart.ts';

test('a list keeps the records that can be shown, as they are; what is no list is a failure', () => {
  // Some texts in a sample are rules, not values: `time` refuses `soon`, and `?` allows null but
  // not 4.
  const like = [{ id: '', at: 'time', note: '?', user: { displayName: '' } }] as const;
  const sam = {
    id: 'a',
    at: '2026-05-01T20:00:00Z',
    note: null,
    user: { displayName: 'Sam', avatarUrl: null },
  };
  // The last four each spoil one field of a good record, so each shows its own reason for being
  // dropped.
  const odd = [
    null,
    7,
    { ...sam, user: null },
    { ...sam, user: {} },
    { ...sam, at: 'soon' },
    { ...sam, note: 4 },
  ];
  expect(validAnswer([sam, ...odd], like)).toEqual([sam]);
  const sound = [sam];
  // `toBe` compares identity: if nothing has to change, the same array comes back, not a copy.
  expect(validAnswer(sound, like)).toBe(sound);
  expect(() => validAnswer({ error: 'No.' }, like)).toThrow('odd answer');
});

test('a name comes without what nobody sees, and a user name stands in for one of which nothing is left', () => {
  const like = [{ userName: 'name', displayName: 'name', petName: '?name' }] as const;
  const sent = [
    { userName: 'maya', displayName: 'Maya\u202e', petName: null },
    { userName: 'kofi', displayName: '\u200b\u200b', petName: '\u200bBo' },
    { userName: 'noor' },
  ];
  expect(validAnswer(sent, like)).toEqual([
    { userName: 'maya', displayName: 'Maya', petName: null },
    { userName: 'kofi', displayName: 'kofi', petName: 'Bo' },
    { userName: 'noor', displayName: 'noor', petName: null },
  ]);
});

test('a number does for an id, and a list that may be missing is empty then', () => {
  const like = [{ id: 'id', roles: { '?': [{ name: '' }] } }] as const;
  expect(validAnswer([{ id: 7 }, { id: 'a', roles: [{ name: 'Host' }] }], like)).toEqual([
    { id: '7', roles: [] },
    { id: 'a', roles: [{ name: 'Host' }] },
  ]);
});

test('what is odd inside a record goes alone', () => {
  const like = { poll: { options: [{ id: '' }] }, counts: { '*': 0 } } as const;
  // `poll.id` isn't in the sample but is kept. `*` covers keys of any name, and `porch` goes
  // because null is no number.
  const sent = { poll: { id: 'p', options: [{ id: 'a' }, { id: null }] }, counts: { sofa: 2, porch: null } };
  expect(validAnswer(sent, like)).toEqual({ poll: { id: 'p', options: [{ id: 'a' }] }, counts: { sofa: 2 } });
});

test('what can be missing is empty, 0 or off then, also where a whole record is missing', () => {
  const like = {
    title: 'text',
    entries: { '?': [{ title: 'text', rating: { '?': 0 } }] },
    totals: { files: 'number', paused: false },
  } as const;
  const empty = { title: '', entries: [], totals: { files: 0, paused: false } };
  expect(validAnswer({}, like)).toEqual(empty);
  expect(validAnswer({ title: null, entries: null, totals: null }, like)).toEqual(empty);
  // The null entry is dropped, but `{}` stays, because its title can be empty and its rating null.
  expect(
    validAnswer({ title: 'Soup', entries: [null, {}], totals: { files: 2, paused: true } }, like),
  ).toEqual({
    title: 'Soup',
    entries: [{ title: '', rating: null }],
    totals: { files: 2, paused: true },
  });
});
