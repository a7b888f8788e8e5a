/*
 * Tells clients about changes of a message by way of `database.hub`. Whether the chat id is found
 * in `database.conversations` decides both the audience and the event: the conversation's people,
 * or else the channel with that id. Edits send the whole converted message, the other changes just
 * ids and the new value. Nothing is stored here, so the message must be up to date before a call.
 * Notices about a reaction follow their own path, with a check of blocks and channel access.
 */
import type { Poll } from '#contract/chat/messages.ts';
import type { Database } from '../database.ts';
import type { Account } from '../people/accounts.ts';
import { accountById } from '../people/directory.ts';
import { findChannel, may } from '../places/membership.ts';
import { reactionList } from './reactions.ts';
import { channelMessage, directMessage } from './records.ts';
import type { StoredMessage } from './stored.ts';

/**
 * These functions send changes of a message to everyone who has it open. Channels and direct
 * conversations have different events.
 */

export function tellEdited(database: Database, message: StoredMessage) {
  const people = database.conversations.get(message.chatId)?.people;
  if (people) database.hub.tellPeople(people, 'DirectMessageEdited', directMessage(database, message));
  else database.hub.tellChannel(message.chatId, 'MessageEdited', channelMessage(database, message));
}

/**
 * Doesn't look the message up again, so it can be called once the message has been removed.
 */
export function tellDeleted(database: Database, { chatId, id: messageId }: StoredMessage) {
  const people = database.conversations.get(chatId)?.people;
  if (people) database.hub.tellPeople(people, 'DirectMessageDeleted', { conversationId: chatId, messageId });
  else database.hub.tellChannel(chatId, 'MessageDeleted', { channelId: chatId, messageId });
}

export function tellReactions(database: Database, message: StoredMessage) {
  const { chatId, id: messageId } = message;
  // Clients get the complete list, whichever reaction was added or taken away.
  const reactions = reactionList(message.reactions);
  const people = database.conversations.get(chatId)?.people;
  if (people) {
    database.hub.tellPeople(people, 'DirectReactionsUpdated', {
      conversationId: chatId,
      messageId,
      reactions,
    });
  } else {
    database.hub.tellChannel(chatId, 'ReactionsUpdated', { channelId: chatId, messageId, reactions });
  }
}

/**
 * One event covers both directions: `isPinned` tells clients which it was.
 */
export function tellPinned(database: Database, { chatId, id: messageId, isPinned }: StoredMessage) {
  const people = database.conversations.get(chatId)?.people;
  if (people) {
    database.hub.tellPeople(people, 'DirectPinChanged', { conversationId: chatId, messageId, isPinned });
  } else {
    database.hub.tellChannel(chatId, 'MessagePinChanged', { channelId: chatId, messageId, isPinned });
  }
}

/**
 * The message supplies only the ids. What clients receive is the poll that the caller passes.
 */
export function tellPoll(database: Database, { chatId, id: messageId }: StoredMessage, poll: Poll) {
  const people = database.conversations.get(chatId)?.people;
  if (people)
    database.hub.tellPeople(people, 'DirectPollUpdated', { conversationId: chatId, messageId, poll });
  else database.hub.tellChannel(chatId, 'PollUpdated', { channelId: chatId, messageId, poll });
}

/** Notifies the author that someone reacted to their message, wherever they are. Ignores people they have blocked. */
export function noticeReaction(database: Database, user: Account, message: StoredMessage, emoji: string) {
  // Comparing the ids first means that people who react to their own message end here, without a
  // lookup. For others, `accountById` supplies the author's block list.
  if (message.authorId === user.id || accountById(database, message.authorId).blocked.has(user.id)) return;
  const notice = { reactorName: user.profile.displayName, emoji, preview: message.content };
  // A chat id that belongs to no channel gives undefined, which leads to the notice for direct
  // conversations below.
  const server = findChannel(database, message.chatId)?.server;
  if (server) {
    // Access is checked for the author, who receives the notice, not for the person who reacted.
    if (!may(server, message.authorId, 'ViewChannels')) return;
    database.hub.tellPeople([message.authorId], 'MessageReactionNotification', {
      ...notice,
      serverId: server.info.id,
      channelId: message.chatId,
    });
  } else {
    database.hub.tellPeople([message.authorId], 'DirectMessageReactionNotification', {
      ...notice,
      conversationId: message.chatId,
    });
  }
}
