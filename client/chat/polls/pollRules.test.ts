/*
 * Checks the poll rules against polls built from plain vote counts: the status text, the shares
 * and winners, and the options sent after an edit. `pollOf` builds each poll, and the rules get
 * the fixed `NOW` as an argument, so the results don't depend on when the tests run.
 */
import { expect, test } from 'vitest';
import type { Poll } from '#contract/chat/messages.ts';
import { getEditedOptions, getVoteShare, getWinners, isEnded, pollStatusText } from './pollRules.ts';

const NOW = Date.parse('2026-12-30T19:00:00Z');

/** Creates a poll from the number of votes for each option id. */
const pollOf = (votes: Readonly<Record<string, number>>, more: Partial<Poll> = {}): Poll => ({
  id: 'poll',
  question: 'Soup?',
  options: Object.entries(votes).map(([id, count]) => ({
    id,
    text: id,
    voterIds: Array.from({ length: count }, (_, index) => `${id} ${index}`),
  })),
  totalVotes: Object.values(votes).reduce((sum, count) => sum + count, 0),
  closesAt: null,
  closed: false,
  allowAdd: true,
  creatorId: 'sam',
  ...more,
});

// Most rows sit just below a change of unit. 20 seconds floors to 0 minutes but still shows 1m,
// and a minute less than 48 hours is 47 full hours, which floors to 1d.
test.each([
  ['20 seconds', 20, '1m left'],
  ['59 and a half minutes', 59.5 * 60, '59m left'],
  ['a minute less than a day', 24 * 3600 - 60, '23h left'],
  ['a minute less than two days', 48 * 3600 - 60, '1d left'],
  ['no time at all', 0, 'Final results'],
])('shows the status of a poll with %s left', (_, seconds, text) => {
  const poll = pollOf({}, { closesAt: new Date(NOW + seconds * 1000).toISOString() });
  expect(pollStatusText(poll, isEnded(poll, NOW), NOW)).toBe(text);
});

test('all options with the most votes win, and none wins without votes', () => {
  // Five votes in all, so the shares are 2/5, 2/5 and 1/5.
  const tied = pollOf({ soup: 2, stew: 2, salad: 1 });
  expect(getWinners(tied).map(({ id }) => id)).toEqual(['soup', 'stew']);
  expect(tied.options.map(option => getVoteShare(option, tied))).toEqual([40, 40, 20]);
  expect(getWinners(pollOf({ soup: 0, stew: 0 }))).toEqual([]);
});

test('an edit removes only the options that its author has removed', () => {
  const many = Object.fromEntries(Array.from({ length: 12 }, (_, index) => [`option ${index}`, 1]));
  const opened = pollOf(many);
  const fields = opened.options.slice(1).map(({ id, text }) => ({ key: `${id}`, id, text: ` ${text}!` }));
  // `late idea` is not in `opened`, so it must be kept. `option 0` is in both polls but not in the
  // fields, so it must stay out.
  const since = pollOf({ ...many, 'late idea': 3 });
  const sent = getEditedOptions([...fields, { key: 'new', id: null, text: 'New' }], opened, since);
  expect(sent.map(({ id }) => id)).toEqual([...fields.map(({ id }) => id), null, 'late idea']);
  expect(sent[0]?.text).toBe('option 1!');
});
