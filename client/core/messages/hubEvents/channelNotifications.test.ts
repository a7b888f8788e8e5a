/*
 * Checks the titles, bodies, groups and targets of channel notifications without showing any. The
 * tests vary one complete bot message or build small notices, and compare only the fields they
 * name, so other fields may change freely.
 */
import { expect, test } from 'vitest';
import {
  createMessageNotification,
  createReactionNotification,
  createTableEntryNotification,
} from './channelNotifications.ts';

const where = { channelId: 'general', serverId: 'home', serverName: 'Household' };
/**
 * A channel whose server isn't known: the notification has no target to open, and falls into the
 * general group 'New messages'.
 */
const unknown = { channelId: 'general' };
const message = {
  id: 1,
  channelId: 'general',
  authorId: 'd7b1f3a2-0d10-4a00-8000-5e0000000f00',
  authorName: 'bot',
  authorDisplayName: 'Quorvel Bot',
  authorAccentColor: null,
  content: 'Portal is free',
  createdAt: '',
  editedAt: null,
  replyToId: null,
  replyToAuthor: null,
  replyToContent: null,
  forwardedFromName: null,
  poll: null,
  embed: null,
  attachmentUrl: null,
  attachmentName: null,
  attachmentType: null,
  attachmentSize: null,
  attachmentAlt: null,
  attachmentSpoiler: false,
  reactions: [],
  isPinned: false,
  systemType: null,
};

test('groups messages from people by server and posts by the bot as free games, unless the bot mentions the user', () => {
  // The copy keeps `authorName` 'bot' and still counts as a person, so that name doesn't decide
  // who is the bot. Empty content with an attachment gives the default body.
  const sam = { ...message, authorId: 'sam', authorDisplayName: 'Sam', content: '', attachmentUrl: '/a.png' };
  expect(createMessageNotification(sam, where, false)).toMatchObject({
    title: 'Sam · Household',
    body: '📎 Sent an attachment',
    target: { type: 'channel', serverId: 'home', channelId: 'general' },
    groupLabel: 'Household',
    isBot: false,
  });
  expect(createMessageNotification(sam, unknown, true)).toMatchObject({
    title: 'Sam mentioned you',
    kind: 'mention',
    target: undefined,
    groupLabel: 'New messages',
  });
  expect(createMessageNotification(message, where, false)).toMatchObject({
    groupLabel: '🎮 Quorvel Bot',
    groupNoun: 'free games',
    isBot: true,
  });
  // A mention is meant for the user personally, so the same post no longer counts as a bot's.
  expect(createMessageNotification(message, where, true).isBot).toBe(false);
});

test('names the channel of a new table entry, and its server if known', () => {
  const entry = { serverId: 'home', channelId: 'films', channelName: 'films', authorName: 'Sam' };
  expect(
    createTableEntryNotification({ ...entry, serverName: 'Household', entryTitle: 'Heat' }),
  ).toMatchObject({
    title: 'Sam added an entry · films · Household',
    body: '#films: Heat',
  });
  // Each null has its own effect: no server name at the end of the title, and a general sentence
  // as the body.
  expect(createTableEntryNotification({ ...entry, serverName: null, entryTitle: null })).toMatchObject({
    title: 'Sam added an entry · films',
    body: 'A new entry was added to #films.',
  });
});

test('shows a default text for a reaction to a message without text', () => {
  // An empty preview counts as no text. The server's name comes from `where`, since the notice has
  // only its id.
  const notice = { serverId: 'home', channelId: 'general', reactorName: 'Sam', emoji: '🍕', preview: '' };
  expect(createReactionNotification(notice, where)).toMatchObject({
    title: 'Sam reacted 🍕 · Household',
    body: 'Reacted to your message',
  });
});
