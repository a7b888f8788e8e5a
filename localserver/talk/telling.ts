/*
 * Sends changes to existing messages to the clients concerned. The tell functions look up the
 * message's placeId among the conversations: if it is found, both people get the direct event,
 * otherwise the id is taken for a channel and those who have it open are told. They change nothing
 * themselves, so callers update the stored message first. noticeReaction differs in that it
 * addresses the author alone.
 */
import type { Poll } from '#contract/talk/messages.ts';
import type { Account, House, StoredMessage } from '../house.ts';
import { findChannel } from '../places/membership.ts';
import { channelMessage, directMessage } from './records.ts';
import { reactionList } from './store.ts';

/** Tells those who have a message on screen what became of it: under one name in channels, another in conversations. */

export function tellEdited(house: House, message: StoredMessage) {
  // placeId holds either a conversation's id or a channel's, and this lookup is what tells them
  // apart.
  const people = house.conversations.get(message.placeId)?.people;
  if (people) house.hub.tellPeople(people, 'DirectMessageEdited', directMessage(house, message));
  else house.hub.tellChannel(message.placeId, 'MessageEdited', channelMessage(house, message));
}

/**
 * Sends ids only, as clients need nothing more to take the message off the screen.
 */
export function tellDeleted(house: House, { placeId, id: messageId }: StoredMessage) {
  const people = house.conversations.get(placeId)?.people;
  if (people) house.hub.tellPeople(people, 'DirectMessageDeleted', { conversationId: placeId, messageId });
  else house.hub.tellChannel(placeId, 'MessageDeleted', { channelId: placeId, messageId });
}

export function tellReactions(house: House, message: StoredMessage) {
  const { placeId, id: messageId } = message;
  // The complete list goes out rather than the single change, so a client can replace what it
  // shows.
  const reactions = reactionList(message);
  const people = house.conversations.get(placeId)?.people;
  if (people) {
    house.hub.tellPeople(people, 'DirectReactionsUpdated', { conversationId: placeId, messageId, reactions });
  } else {
    house.hub.tellChannel(placeId, 'ReactionsUpdated', { channelId: placeId, messageId, reactions });
  }
}

/**
 * isPinned is read from the message, so it must already hold the new value.
 */
export function tellPinned(house: House, { placeId, id: messageId, isPinned }: StoredMessage) {
  const people = house.conversations.get(placeId)?.people;
  if (people) {
    house.hub.tellPeople(people, 'DirectPinChanged', { conversationId: placeId, messageId, isPinned });
  } else {
    house.hub.tellChannel(placeId, 'MessagePinChanged', { channelId: placeId, messageId, isPinned });
  }
}

/**
 * The poll is handed in by the caller; the message only serves to find the place and the id.
 */
export function tellPoll(house: House, { placeId, id: messageId }: StoredMessage, poll: Poll) {
  const people = house.conversations.get(placeId)?.people;
  if (people) house.hub.tellPeople(people, 'DirectPollUpdated', { conversationId: placeId, messageId, poll });
  else house.hub.tellChannel(placeId, 'PollUpdated', { channelId: placeId, messageId, poll });
}

/** Tells the author, wherever they are, that someone liked what they wrote. */
export function noticeReaction(house: House, user: Account, message: StoredMessage, emoji: string) {
  // Reacting to your own message brings no notice.
  if (message.authorId === user.id) return;
  const notice = { reactorName: user.profile.displayName, emoji, preview: message.content };
  // Looks for a channel first, unlike the functions above, because the notice needs the id of its
  // server. Without a channel, the place is taken for a conversation.
  const server = findChannel(house, message.placeId)?.server;
  if (server) {
    house.hub.tellPeople([message.authorId], 'MessageReactionNotification', {
      ...notice,
      serverId: server.info.id,
      channelId: message.placeId,
    });
  } else {
    house.hub.tellPeople([message.authorId], 'DirectMessageReactionNotification', {
      ...notice,
      conversationId: message.placeId,
    });
  }
}
