/*
 * Checks that unusable records are dropped from a server's list without altering the others.
 */
import { expect, test } from 'vitest';
import { soundList } from './soundPart.ts';

test('a list keeps the records that can be shown, as they are; what is no list is a failure', () => {
  const like = { id: '', user: { displayName: '' } } as const;
  // `avatarUrl` isn't in the model, so its null is accepted.
  const sam = { id: 'a', user: { displayName: 'Sam', avatarUrl: null } };
  const sent = [sam, null, { id: 'b', user: null }, { id: 'c', user: { displayName: null } }];
  const shown = soundList(sent as (typeof sam)[], like as never);
  expect(shown).toEqual([sam]);
  // The same object, not the copy that `soundPart` builds while checking.
  expect(shown[0]).toBe(sam);
  expect(() => soundList({ error: 'No.' } as never, like as never)).toThrow('no list');
});
