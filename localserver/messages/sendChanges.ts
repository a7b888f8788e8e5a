/*
 * Pushes changes of stored messages to clients through the database's hub. The functions for
 * edits, deletions, reactions, pins and polls look the chat id up among the direct conversations:
 * a match goes to its people, and any other id is taken for a channel. They only read the message,
 * so a caller has to change it first. A reaction can also lead to a separate notice, which goes to
 * the author alone.
 */
import type { Poll } from '#contract/chat/messages.ts';
import type { Database } from '../database.ts';
import type { Account } from '../people/accounts.ts';
import { getAccount } from '../people/directory.ts';
import { findChannel, isAllowed } from '../places/membership.ts';
import { reactionList } from './reactions.ts';
import { toChannelMessage, toDirectMessage } from './records.ts';
import type { StoredMessage } from './stored.ts';

/**
 * These functions send changes of a message to everyone who has it open. Channels and direct
 * conversations have different events.
 */

export function sendEdited(database: Database, message: StoredMessage) {
  const people = database.conversations.get(message.chatId)?.people;
  if (people) database.hub.sendToPeople(people, 'DirectMessageEdited', toDirectMessage(database, message));
  else database.hub.sendToChannel(message.chatId, 'MessageEdited', toChannelMessage(database, message));
}

/**
 * Needs only the two ids from the message passed in, so it works the same after the message has
 * left the store.
 */
export function sendDeleted(database: Database, { chatId, id: messageId }: StoredMessage) {
  const people = database.conversations.get(chatId)?.people;
  if (people)
    database.hub.sendToPeople(people, 'DirectMessageDeleted', { conversationId: chatId, messageId });
  else database.hub.sendToChannel(chatId, 'MessageDeleted', { channelId: chatId, messageId });
}

export function sendReactions(database: Database, message: StoredMessage) {
  const { chatId, id: messageId } = message;
  // The list is built from all of the message's reactions, not just the one that changed.
  const reactions = reactionList(message.reactions);
  const people = database.conversations.get(chatId)?.people;
  if (people) {
    database.hub.sendToPeople(people, 'DirectReactionsUpdated', {
      conversationId: chatId,
      messageId,
      reactions,
    });
  } else {
    database.hub.sendToChannel(chatId, 'ReactionsUpdated', { channelId: chatId, messageId, reactions });
  }
}

/**
 * Serves both pinning and unpinning. The flag is read from the message at the time of the call, so
 * it must already have its new value.
 */
export function sendPinned(database: Database, { chatId, id: messageId, isPinned }: StoredMessage) {
  const people = database.conversations.get(chatId)?.people;
  if (people) {
    database.hub.sendToPeople(people, 'DirectPinChanged', { conversationId: chatId, messageId, isPinned });
  } else {
    database.hub.sendToChannel(chatId, 'MessagePinChanged', { channelId: chatId, messageId, isPinned });
  }
}

/**
 * The poll is a separate parameter because `poll` on a stored message can be null, while this
 * event needs one.
 */
export function sendPoll(database: Database, { chatId, id: messageId }: StoredMessage, poll: Poll) {
  const people = database.conversations.get(chatId)?.people;
  if (people)
    database.hub.sendToPeople(people, 'DirectPollUpdated', { conversationId: chatId, messageId, poll });
  else database.hub.sendToChannel(chatId, 'PollUpdated', { channelId: chatId, messageId, poll });
}

/**
 * Notifies the author that someone reacted to their message, even if they don't have it open. Ignores reactions from
 * people the author has blocked.
 */
export function notifyOfReaction(database: Database, user: Account, message: StoredMessage, emoji: string) {
  // Only the author's own blocks count here. If the person reacting has blocked the author, the
  // notice still goes out.
  if (message.authorId === user.id || getAccount(database, message.authorId).blocked.has(user.id)) return;
  const notice = { reactorName: user.profile.displayName, emoji, preview: message.content };
  const server = findChannel(database, message.chatId)?.server;
  if (server) {
    // The author may have lost access since writing the message, and the notice would then point
    // to a channel they can't view.
    if (!isAllowed(server, message.authorId, 'ViewChannels')) return;
    database.hub.sendToPeople([message.authorId], 'MessageReactionNotification', {
      ...notice,
      serverId: server.info.id,
      channelId: message.chatId,
    });
  } else {
    database.hub.sendToPeople([message.authorId], 'DirectMessageReactionNotification', {
      ...notice,
      conversationId: message.chatId,
    });
  }
}
