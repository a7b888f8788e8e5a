/*
 * Checks two pure functions with tables: which route an event takes under given settings, and how
 * a message text is shortened for its preview. A routing row holds an event, only those settings
 * that differ from the defaults, and the expected route.
 */
import { expect, test } from 'vitest';
import { messagePreview } from '#rules/text/messagePreview.ts';
import { type AppNotification, getNotificationRoute } from './notificationRules.ts';

const everything = {
  notifyMentionsOnly: false,
  botNotifications: 'digest',
  groupNotifications: true,
} as const;
const message: AppNotification = {
  title: 'Sam',
  body: 'hi',
  kind: 'message',
  groupKey: 'channel:1',
  fromServerChannel: true,
};
/**
 * Keeps the group key, so a mention that is shown immediately owes this to its kind and not to a
 * missing key.
 */
const mention: AppNotification = { ...message, kind: 'mention' };

test.each([
  ['a message joins its group', message, {}, 'group'],
  ['a mention is never delayed', mention, {}, 'show'],
  ['an event without a group is shown', { ...message, groupKey: undefined }, {}, 'show'],
  ['grouping is off', message, { groupNotifications: false }, 'show'],
  ['mentions only: a message is dropped', message, { notifyMentionsOnly: true }, 'drop'],
  ['mentions only: a mention is shown', mention, { notifyMentionsOnly: true }, 'show'],
  [
    'mentions only: direct messages are shown',
    { ...message, fromServerChannel: false },
    { notifyMentionsOnly: true },
    'group',
  ],
  ['a bot goes into the digest, mention or not', { ...mention, isBot: true }, {}, 'digest'],
  ['bots are off', { ...mention, isBot: true }, { botNotifications: 'off' }, 'drop'],
  ['bot posts are shown immediately', { ...message, isBot: true }, { botNotifications: 'all' }, 'show'],
] as const)('%s', (_case, event, settings, route) => {
  expect(getNotificationRoute(event, { ...everything, ...settings })).toBe(route);
});

// The limit is 140 UTF-16 units, including the ellipsis: 200 letters become 139 and "…". In the
// last row, 138 letters and two emoji of two units each make 142. A cut after 139 would split the
// first emoji, so only the 138 letters stay.
test.each([
  ['  two\n lines ', false, 'two lines'],
  ['   ', true, '📎 Sent an attachment'],
  ['', false, 'New message'],
  ['x'.repeat(140), false, 'x'.repeat(140)],
  ['x'.repeat(200), false, `${'x'.repeat(139)}…`],
  [`${'x'.repeat(138)}🎮🎮`, false, `${'x'.repeat(138)}…`],
])('shortens %j for the preview', (text, hasAttachment, preview) => {
  expect(messagePreview(text, hasAttachment)).toBe(preview);
});
