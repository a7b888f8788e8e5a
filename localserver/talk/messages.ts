/*
 * Handles messages in the channels of a server: reading them over the API, and posting, polls and
 * typing over the hub. Everything that members post passes writable first, which checks access,
 * permission and slow mode, and then postInChannel, which stores the message and tells the others.
 * Who has a channel open is kept per connection in joinedChannels, which JoinChannel and
 * LeaveChannel maintain and the notifications read. Changes to existing messages are taken over
 * from the handlers in changes.ts.
 */
import type {
  ChannelMessage,
  MessageHubMethods,
  messageEndpoints,
  OutgoingAttachment,
} from '../../contract/talk/messages.ts';
import { type Check, flag, list, number, optional, orNull, Refusal, record, text } from '../checks.ts';
import type { Handlers } from '../handlers.ts';
import type { Account, House, StoredServer } from '../house.ts';
import { type HubMethods, hubMethod } from '../hubMethods.ts';
import { accountById } from '../people/accounts.ts';
import { channelFor, demand, may, type Place } from '../places/membership.ts';
import {
  addPollOption,
  addReaction,
  changePollText,
  edit,
  endPoll,
  pin,
  remove,
  removeReaction,
  votePoll,
} from './changes.ts';
import { newPoll } from './polls.ts';
import { markRead } from './readMarks.ts';
import { channelMessage } from './records.ts';
import { addMessage, historyPage, LONGEST_TEXT, messagesIn, type NewMessage } from './store.ts';

/**
 * Limits what a client may say about a file. Only alt and spoiler may be missing.
 */
export const attachmentCheck: Check<OutgoingAttachment> = record({
  url: text(2000),
  name: text(300),
  type: text(100),
  size: number,
  alt: optional(text(1000)),
  spoiler: optional(flag),
});

/** A message needs text or a file. */
export function checkMessage(content: string, attachment: OutgoingAttachment | null) {
  // Text of nothing but spaces counts as empty, yet it passes together with a file.
  if (!content.trim() && !attachment) throw new Refusal(400, 'The message is empty.');
}

/** In slow mode a member waits between two messages of their own. Moderators do not. */
function checkSlowMode(house: House, { server, channel }: Place, { id }: Account) {
  // In milliseconds. A channel without the setting gives 0, which means no slow mode.
  const wait = (channel.slowmodeSeconds ?? 0) * 1000;
  if (wait === 0 || may(server, id, 'BypassSlowmode') || may(server, id, 'ManageMessages')) return;
  const last = messagesIn(house, channel.id).findLast(({ authorId }) => authorId === id);
  // Zero or less means that the wait is over. With 10 seconds of slow mode and a last message 3.2
  // seconds ago, 6,800 ms are left.
  const left = last ? Date.parse(last.createdAt) + wait - Date.now() : 0;
  // Rounded up, so 6,800 ms reads as 7 and the text never asks for 0 seconds.
  if (left > 0) throw new Refusal(429, `Slow mode is on. Wait ${Math.ceil(left / 1000)} more seconds.`);
}

/** The server of a channel in which the person may write now. */
function writable(house: House, user: Account, channelId: string): StoredServer {
  const place = channelFor(house, user, channelId);
  demand(place.server, user, 'SendMessages');
  // Comes last, so that people without the right to write get that answer instead of a waiting
  // time.
  checkSlowMode(house, place, user);
  return place.server;
}

/** Posts a message for those who have the channel open, and tells the other members that something was said. */
export function postInChannel(house: House, server: StoredServer, given: NewMessage) {
  const message = addMessage(house, given);
  const { placeId: channelId, authorId } = message;
  // Authors have read their own message, so it must not count as unread for them. This needs the
  // id that addMessage gave it.
  accountById(house, authorId).readUpTo.set(channelId, message.id);
  house.hub.tellChannel(channelId, 'MessageReceived', channelMessage(house, message));
  for (const { userId, joinedChannels, tell } of house.hub.connections) {
    // Connections with the channel open are left out, since they got the message itself. This goes
    // by connection, so a person can get the activity on one device while the channel is open on
    // another.
    if (userId !== authorId && !joinedChannels.has(channelId) && may(server, userId, 'ViewChannels')) {
      tell('ServerActivity', { serverId: server.info.id, channelId });
    }
  }
}

export function announceJoin(house: House, server: StoredServer, user: Account) {
  // The first text channel in the order of the map. A server without one gets no join message.
  const first = [...server.channels.values()].find(({ type }) => type === 'Text');
  if (first) {
    // Posted without writable, so slow mode or a missing permission to write does not stop it.
    postInChannel(house, server, { placeId: first.id, authorId: user.id, content: '', systemType: 'join' });
  }
}

/** The server of a channel whose messages the person may read. */
function readable(house: House, account: Account, channelId: string): StoredServer {
  const { server } = channelFor(house, account, channelId);
  demand(server, account, 'ReadMessageHistory');
  return server;
}

export const messageHandlers = {
  history({ house, user, path, query }): readonly ChannelMessage[] {
    readable(house, user, path.channelId);
    // The query holds text. A missing value must stay undefined, because Number would turn it into
    // NaN.
    const before = query.before === undefined ? undefined : Number(query.before);
    return historyPage(house, path.channelId, before).map(message => channelMessage(house, message));
  },

  channelPins({ house, user, path }) {
    readable(house, user, path.channelId);
    return messagesIn(house, path.channelId)
      .filter(({ isPinned }) => isPinned)
      .map(message => channelMessage(house, message));
  },

  thread({ house, user, path }) {
    readable(house, user, path.channelId);
    // Ids are numbers and the path holds text, so the strict comparisons below would never match
    // without this.
    const rootId = Number(path.messageId);
    return messagesIn(house, path.channelId)
      .filter(({ id, replyToId }) => id === rootId || replyToId === rootId)
      .map(message => channelMessage(house, message));
  },

  markChannelRead({ house, user, path, body }) {
    // Unlike the readers above, this does not demand ReadMessageHistory.
    channelFor(house, user, path.channelId);
    markRead(house, user, path.channelId, body(record({ messageId: number })).messageId);
  },
} satisfies Handlers<typeof messageEndpoints>;

export const messageMethods = {
  JoinChannel: hubMethod([text()], ({ house, user, connection }, channelId) => {
    channelFor(house, user, channelId);
    // From here on this connection gets typing notices for the channel, and no more ServerActivity
    // about it.
    connection.joinedChannels.add(channelId);
  }),

  LeaveChannel: hubMethod([text()], ({ connection }, channelId) => {
    // Needs no check of access, so a client can also leave a channel that it may no longer see.
    connection.joinedChannels.delete(channelId);
  }),

  SendMessage: hubMethod(
    [text(), text(LONGEST_TEXT), orNull(attachmentCheck), orNull(number)],
    ({ house, user }, channelId, content, attachment, replyToId) => {
      const server = writable(house, user, channelId);
      // A right of its own, needed on top of SendMessages and only when there is a file.
      if (attachment) demand(server, user, 'AttachFiles');
      checkMessage(content, attachment);
      postInChannel(house, server, {
        placeId: channelId,
        authorId: user.id,
        content,
        attachment,
        replyToId,
      });
    },
  ),

  ForwardToChannel: hubMethod(
    [text(), text(LONGEST_TEXT), orNull(attachmentCheck), text()],
    ({ house, user }, channelId, content, attachment, forwardedFromName) => {
      const server = writable(house, user, channelId);
      checkMessage(content, attachment);
      postInChannel(house, server, {
        placeId: channelId,
        authorId: user.id,
        content,
        attachment,
        forwardedFromName,
      });
    },
  ),

  CreatePoll: hubMethod(
    [text(), text(300), list(text(150)), flag, orNull(number)],
    ({ house, user }, channelId, question, options, allowAdd, minutes) => {
      const server = writable(house, user, channelId);
      // A poll needs this right as well as SendMessages, and it is subject to slow mode like any
      // message.
      demand(server, user, 'CreatePolls');
      const poll = newPoll({ creatorId: user.id, question, options, allowAdd, minutes });
      // The text is empty because the poll is the content, so checkMessage is not asked.
      postInChannel(house, server, { placeId: channelId, authorId: user.id, content: '', poll });
    },
  ),

  Typing: hubMethod([text()], ({ house, user }, channelId) => {
    channelFor(house, user, channelId);
    for (const { userId, joinedChannels, tell } of house.hub.connections) {
      // Typing is not stored. It reaches only connections with the channel open, and none of the
      // typing person's own devices.
      if (userId !== user.id && joinedChannels.has(channelId)) {
        tell('UserTyping', { channelId, userId: user.id });
      }
    }
  }),

  EditMessage: edit,
  DeleteMessage: remove,
  AddReaction: addReaction,
  RemoveReaction: removeReaction,
  PinMessage: pin,
  VotePoll: votePoll,
  AddPollOption: addPollOption,
  EditPoll: changePollText,
  EndPoll: endPoll,
} satisfies HubMethods<MessageHubMethods>;
