// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import type { User } from '#contract/people/session.ts';
import { useAuth } from '#core/session/auth.ts';
import { draftIn } from './drafts.ts';
import { keepDrafts } from './keepDrafts.ts';

// Stores two drafts of different shapes, starts keepDrafts and reads the resulting states straight
// away.
test('what earlier versions have stored on this device is read', () => {
  const words = { text: 'Soup?', replyTo: null, sendAt: null, after: 7 };
  const whole = { ...words, attachment: null, notIn: [], error: 'No.' };
  const rest = {
    text: 'And',
    replyTo: null,
    edit: null,
    corrections: [],
    chat: { kind: 'channel', id: '1' },
  };
  const drafts = [
    {
      draftId: 'newer',
      ...rest,
      words: ['sending', 'refused'].map(place => ({ ...whole, id: place, place })),
    },
    { draftId: 'oldest', ...rest, inFlight: [words], waiting: [{ ...words, after: null }] },
  ];
  // The user is set and the drafts are stored before keepDrafts runs: it returns at once without a
  // user, reads the storage only at its start, and ignores drafts under another userId.
  useAuth.setState({ user: { id: 'maya' } as User });
  sessionStorage.setItem('quorvel:drafts', JSON.stringify({ userId: 'maya', drafts }));
  const end = keepDrafts();
  const states = (draftId: string) =>
    draftIn(draftId).words.map(({ text, state }) => [text, state].join(' '));
  // A message stored as “sending” may have been posted by the page that ended, so its state
  // becomes unknown. A refused one stays refused.
  expect(states('newer')).toEqual(['Soup? unknown', 'Soup? refused']);
  expect(states('oldest')).toEqual(['Soup? unknown', 'Soup? unsent']);
  expect(draftIn('oldest').text).toBe('And');
  end();
});
