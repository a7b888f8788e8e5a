import { expect, it } from 'vitest';
import type { MessageBase } from '#contract/chat/messages.ts';
import { validateMessage, validatePage } from './validateMessage.ts';

it('repairs invalid messages and leaves valid ones unchanged', () => {
  const valid = { id: 1, authorId: 'sam', content: 'Hello', reactions: [{ emoji: '👍', userIds: [] }] };
  const check = (message: object) => validateMessage(message as MessageBase);
  expect(check(valid)).toBe(valid);
  expect(check({ ...valid, content: null, reactions: null })).toEqual({
    ...valid,
    content: '',
    reactions: [],
  });
  expect(check({ ...valid, reactions: [{ emoji: '👍' }, ...valid.reactions] })).toEqual(valid);
});

it('replaces invalid messages in a page with null', () => {
  const valid = { id: 1, authorId: 'sam', content: 'Hello', reactions: [] };
  expect(validatePage([valid, null, { id: 'x' }] as unknown as MessageBase[])).toEqual([valid, null, null]);
});
