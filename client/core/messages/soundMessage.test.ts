import { expect, it } from 'vitest';
import type { MessageBase } from '#contract/talk/messages.ts';
import { soundMessages } from './soundMessage.ts';

it('makes odd records harmless and leaves sound ones alone', () => {
  const sound = { id: 1, authorId: 'sam', content: 'Hello', reactions: [{ emoji: '👍', userIds: [] }] };
  const odd = { ...sound, id: 2, content: null, reactions: null };
  const half = { ...sound, id: 3, reactions: [{ emoji: '👍' }, ...sound.reactions] };
  const page = [sound, odd, null, half, { id: 'x' }] as unknown as MessageBase[];
  const shown = soundMessages(page);
  expect(shown).toEqual([
    sound,
    { ...odd, content: '', reactions: [] },
    { ...half, reactions: sound.reactions },
  ]);
  expect(shown[0]).toBe(sound);
});
