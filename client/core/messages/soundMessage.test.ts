/*
 * Pins how damaged server data is repaired: broken fields become empty values, and what is no
 * message becomes null.
 */
import { expect, it } from 'vitest';
import type { MessageBase } from '#contract/talk/messages.ts';
import { soundMessage, soundPage } from './soundMessage.ts';

it('makes odd messages harmless and leaves sound ones alone', () => {
  const sound = { id: 1, authorId: 'sam', content: 'Hello', reactions: [{ emoji: '👍', userIds: [] }] };
  const check = (message: object) => soundMessage(message as MessageBase);
  // `toBe` demands the very same object, so a sound message must not be copied.
  expect(check(sound)).toBe(sound);
  expect(check({ ...sound, content: null, reactions: null })).toEqual({
    ...sound,
    content: '',
    reactions: [],
  });
  // The entry without `userIds` is dropped alone; its sound neighbour stays.
  expect(check({ ...sound, reactions: [{ emoji: '👍' }, ...sound.reactions] })).toEqual(sound);
});

it('leaves a gap in a page for what is no message', () => {
  const sound = { id: 1, authorId: 'sam', content: 'Hello', reactions: [] };
  expect(soundPage([sound, null, { id: 'x' }] as unknown as MessageBase[])).toEqual([sound, null, null]);
});
