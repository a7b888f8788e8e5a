import type { Poll } from '#contract/talk/messages.ts';
import type { Database } from '../database.ts';
import type { Account } from '../people/accounts.ts';
import { findChannel } from '../places/membership.ts';
import { channelMessage, directMessage } from './records.ts';
import { reactionList } from './store.ts';
import type { StoredMessage } from './stored.ts';

/** Tells those who have a message on screen what became of it: under one name in channels, another in conversations. */

export function tellEdited(database: Database, message: StoredMessage) {
  const people = database.conversations.get(message.placeId)?.people;
  if (people) database.hub.tellPeople(people, 'DirectMessageEdited', directMessage(database, message));
  else database.hub.tellChannel(message.placeId, 'MessageEdited', channelMessage(database, message));
}

export function tellDeleted(database: Database, { placeId, id: messageId }: StoredMessage) {
  const people = database.conversations.get(placeId)?.people;
  if (people) database.hub.tellPeople(people, 'DirectMessageDeleted', { conversationId: placeId, messageId });
  else database.hub.tellChannel(placeId, 'MessageDeleted', { channelId: placeId, messageId });
}

export function tellReactions(database: Database, message: StoredMessage) {
  const { placeId, id: messageId } = message;
  const reactions = reactionList(message);
  const people = database.conversations.get(placeId)?.people;
  if (people) {
    database.hub.tellPeople(people, 'DirectReactionsUpdated', {
      conversationId: placeId,
      messageId,
      reactions,
    });
  } else {
    database.hub.tellChannel(placeId, 'ReactionsUpdated', { channelId: placeId, messageId, reactions });
  }
}

export function tellPinned(database: Database, { placeId, id: messageId, isPinned }: StoredMessage) {
  const people = database.conversations.get(placeId)?.people;
  if (people) {
    database.hub.tellPeople(people, 'DirectPinChanged', { conversationId: placeId, messageId, isPinned });
  } else {
    database.hub.tellChannel(placeId, 'MessagePinChanged', { channelId: placeId, messageId, isPinned });
  }
}

export function tellPoll(database: Database, { placeId, id: messageId }: StoredMessage, poll: Poll) {
  const people = database.conversations.get(placeId)?.people;
  if (people)
    database.hub.tellPeople(people, 'DirectPollUpdated', { conversationId: placeId, messageId, poll });
  else database.hub.tellChannel(placeId, 'PollUpdated', { channelId: placeId, messageId, poll });
}

/** Tells the author, wherever they are, that someone liked what they wrote. */
export function noticeReaction(database: Database, user: Account, message: StoredMessage, emoji: string) {
  if (message.authorId === user.id) return;
  const notice = { reactorName: user.profile.displayName, emoji, preview: message.content };
  const server = findChannel(database, message.placeId)?.server;
  if (server) {
    database.hub.tellPeople([message.authorId], 'MessageReactionNotification', {
      ...notice,
      serverId: server.info.id,
      channelId: message.placeId,
    });
  } else {
    database.hub.tellPeople([message.authorId], 'DirectMessageReactionNotification', {
      ...notice,
      conversationId: message.placeId,
    });
  }
}
