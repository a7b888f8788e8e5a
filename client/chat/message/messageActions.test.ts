/*
 * Checks which menu entries a message gets, depending on its content and the reader's rights, and
 * which message the Up key picks. The menu tests join the returned actions with spaces, so an
 * expected string fixes their order as well as the selection. The sample messages hold only the
 * three fields that the menu functions take.
 */
import { expect, test } from 'vitest';
import type { Poll } from '#contract/chat/messages.ts';
import { getChannelMessageActions, getDirectMessageActions, lastOwnMessage } from './messageActions.ts';

const text = { content: 'hi', attachmentType: null, poll: null };
const picture = { content: '', attachmentType: 'image/png', poll: null };
/**
 * The cast lets an empty object stand for a poll: `edit` depends only on whether there is one.
 */
const poll = { content: '', attachmentType: null, poll: {} as Poll };
/**
 * This has neither text nor an image type, so `copyText`, `copyImage` and `saveImage` must all be
 * absent.
 */
const buzz = { content: '', attachmentType: 'application/quorvel.buzz', poll: null };

test.each([
  ['her own text', text, true, 'react reply forward copyText copyId edit pin delete'],
  [
    "a friend's picture",
    picture,
    false,
    'react reply forward copyId copyImage saveImage pin markUnread report',
  ],
  ['her own poll', poll, true, 'react reply copyId pin delete'],
  ["a friend's buzz", buzz, false, 'react reply copyId pin markUnread report'],
])('the menu of %s in a direct conversation offers: $3', (_case, message, own, actions) => {
  expect(getDirectMessageActions(message, { isAuthor: own }).join(' ')).toBe(actions);
});

test.each([
  ['her own text', text, { isAuthor: true }, 'reply forward thread save remind copyText edit delete'],
  ['her own poll', poll, { isAuthor: true }, 'reply thread save remind delete'],
  ["a friend's text", text, { canPin: true }, 'reply forward thread save remind copyText pin report'],
  [
    "someone else's text, for a moderator",
    text,
    { isModerator: true },
    'reply forward thread save remind copyText delete report',
  ],
])('the menu of %s in a channel offers: $3', (_case, message, reader, actions) => {
  // A row names only the rights that it grants. The others are false.
  const nobody = { isAuthor: false, isModerator: false, canPin: false };
  expect(getChannelMessageActions(message, { ...nobody, ...reader }).join(' ')).toBe(actions);
});

test("the Up key edits the user's newest message with text", () => {
  const message = (id: number, authorId: string, content: string, systemType: string | null = null) => ({
    id,
    authorId,
    content,
    systemType,
    poll: null,
  });
  const list = [
    message(1, 'maya', 'first'),
    message(2, 'maya', 'second'),
    message(3, 'maya', ''),
    message(4, 'maya', 'Call', 'call'),
    message(5, 'sam', 'hello'),
  ];
  // Messages 3 and 4 are newer, but one has no text and the other is a system message.
  expect(lastOwnMessage(list, 'maya')?.id).toBe(2);
  expect(lastOwnMessage(list, 'jo')).toBeUndefined();
});
