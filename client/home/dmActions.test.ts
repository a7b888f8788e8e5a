/*
 * Checks which actions the message menu offers and in what order, which message the up-arrow
 * edits, and that a blank nickname gives way to the name.
 */
import { expect, test } from 'vitest';
import { displayNameOf, lastOwnMessage, messageActions } from './dmActions.ts';

test.each([
  [
    'her own text',
    { content: 'hi', attachmentType: null },
    true,
    'react reply forward copyText copyId edit pin delete',
  ],
  [
    "a friend's picture",
    { content: '', attachmentType: 'image/png' },
    false,
    'react reply forward copyId copyImage saveImage pin markUnread report',
  ],
  [
    'her own file',
    { content: '', attachmentType: 'text/plain' },
    true,
    'react reply forward copyId pin delete',
  ],
])('the menu of %s', (_case, message, own, actions) => {
  // Joining the actions into one string checks their order as well as their presence.
  expect(messageActions(message, own).join(' ')).toBe(actions);
});

test('the up-arrow edits the newest own message that has words', () => {
  const message = (id: number, authorId: string, content: string, systemType: string | null = null) => ({
    id,
    authorId,
    content,
    systemType,
  });
  // From the end, message 5 is someone else's, 4 has a system type and 3 has no text, so the
  // search stops at 2, not at the older 1.
  const list = [
    message(1, 'maya', 'first'),
    message(2, 'maya', 'second'),
    message(3, 'maya', ''),
    message(4, 'maya', 'Call', 'call'),
    message(5, 'sam', 'hello'),
  ];
  expect(lastOwnMessage(list, 'maya')?.id).toBe(2);
  expect(lastOwnMessage(list, 'jo')).toBeUndefined();
});

test('a nickname of blanks is none', () => {
  expect([displayNameOf('Sam', ' Sammy '), displayNameOf('Sam', '  '), displayNameOf('Sam', null)]).toEqual([
    'Sammy',
    'Sam',
    'Sam',
  ]);
});
