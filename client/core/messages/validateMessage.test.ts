/*
 * Checks that incomplete or broken messages are repaired into full ones, and that a page keeps its
 * length.
 */
import { expect, it } from 'vitest';
import type { MessageBase } from '#contract/chat/messages.ts';
import { validateMessage, validatePage } from './validateMessage.ts';

const check = (message: object) => validateMessage(message as MessageBase);
/** A message from a server that leaves out empty fields. */
const short = { id: 1, authorId: 'sam', content: 'Hello', reactions: [{ emoji: '👍', userIds: [] }] };
/**
 * Checked once, so that the fields left out are filled in; the later cases build on this complete
 * message.
 */
const valid = check(short);

it('repairs invalid messages and leaves valid ones unchanged', () => {
  expect(valid).toMatchObject({ replyToId: null, forwardedFromName: null, attachmentUrl: null, poll: null });
  // A second pass must return the same object, not an equal copy.
  expect(check(valid)).toBe(valid);
  expect(check({ ...valid, content: null, reactions: null })).toEqual({
    ...valid,
    content: '',
    reactions: [],
  });
  // Only the reaction without `userIds` goes; the other one stays.
  expect(check({ ...valid, reactions: [{ emoji: '👍' }, ...valid.reactions] })).toEqual(valid);
});

it('replaces invalid messages in a page with null', () => {
  expect(validatePage([valid, null, { id: 'x' }] as unknown as MessageBase[])).toEqual([valid, null, null]);
});
