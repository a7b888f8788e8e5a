import type {
  ChannelMessage,
  MessageHubMethods,
  messageEndpoints,
  OutgoingAttachment,
} from '../../contract/talk/messages.ts';
import { type Check, flag, number, optional, orNull, Refusal, record, text } from '../checks.ts';
import type { Handlers } from '../handlers.ts';
import type { Account, House, StoredServer } from '../house.ts';
import { type HubMethods, hubMethod } from '../hubMethods.ts';
import { accountById } from '../people/accounts.ts';
import { channelFor, demand, may } from '../places/membership.ts';
import { addMessage, historyPage, messageBase, messagesIn, type StoredMessage } from './store.ts';

export const attachmentCheck: Check<OutgoingAttachment> = record({
  url: text(2000),
  name: text(300),
  type: text(100),
  size: number,
  alt: optional(text(1000)),
  spoiler: optional(flag),
});

export const LONGEST_TEXT = 4000;

function channelMessage(house: House, message: StoredMessage): ChannelMessage {
  const { user } = accountById(house, message.authorId);
  return {
    ...messageBase(house, message),
    channelId: message.placeId,
    authorName: user.userName,
    authorDisplayName: user.displayName,
    authorAccentColor: user.accentColor,
    replyCount: message.replyCount,
    embed: message.embed,
  };
}

/** Posts a message, tells those who look at the channel, and tells the other members that something was said. */
function post(house: House, server: StoredServer, given: Parameters<typeof addMessage>[1]) {
  const message = addMessage(house, given);
  const { placeId: channelId, authorId } = message;
  accountById(house, authorId).readUpTo.set(channelId, message.id);
  house.hub.tellChannel(channelId, 'MessageReceived', channelMessage(house, message));
  for (const { userId, joinedChannels, tell } of house.hub.connections) {
    if (userId !== authorId && !joinedChannels.has(channelId) && may(server, userId, 'ViewChannels')) {
      tell('ServerActivity', { serverId: server.info.id, channelId });
    }
  }
}

export function announceJoin(house: House, server: StoredServer, { user }: Account) {
  const first = [...server.channels.values()].find(({ type }) => type === 'Text');
  if (first) post(house, server, { placeId: first.id, authorId: user.id, content: '', systemType: 'join' });
}

/** Text or a file: a message needs one of them. */
export function checkMessage(content: string, attachment: OutgoingAttachment | null) {
  if (!content.trim() && !attachment) throw new Refusal(400, 'The message is empty.');
}

export const messageHandlers = {
  history({ house, user, path, query }) {
    demand(channelFor(house, user, path.channelId).server, user, 'ReadMessageHistory');
    const before = query.before === undefined ? undefined : Number(query.before);
    return historyPage(house, path.channelId, before).map(message => channelMessage(house, message));
  },

  channelPins({ house, user, path }) {
    demand(channelFor(house, user, path.channelId).server, user, 'ReadMessageHistory');
    return messagesIn(house, path.channelId)
      .filter(({ isPinned }) => isPinned)
      .map(message => channelMessage(house, message));
  },

  markChannelRead({ house, user, path, body }) {
    channelFor(house, user, path.channelId);
    markRead(house, user, path.channelId, body(record({ messageId: number })).messageId);
  },
} satisfies Handlers<typeof messageEndpoints>;

/** Id 0 stands for everything. Marks only move forward. */
export function markRead(house: House, { readUpTo }: Account, placeId: string, messageId: number) {
  const newest = messagesIn(house, placeId).at(-1)?.id ?? 0;
  readUpTo.set(placeId, Math.max(readUpTo.get(placeId) ?? 0, messageId === 0 ? newest : messageId));
}

export const messageMethods = {
  JoinChannel: hubMethod([text()], ({ house, user, connection }, channelId) => {
    channelFor(house, user, channelId);
    connection.joinedChannels.add(channelId);
  }),

  LeaveChannel: hubMethod([text()], ({ connection }, channelId) => {
    connection.joinedChannels.delete(channelId);
  }),

  SendMessage: hubMethod(
    [text(), text(LONGEST_TEXT), orNull(attachmentCheck), orNull(number)],
    ({ house, user }, channelId, content, attachment, replyToId) => {
      const { server } = channelFor(house, user, channelId);
      demand(server, user, 'SendMessages');
      if (attachment) demand(server, user, 'AttachFiles');
      checkMessage(content, attachment);
      post(house, server, { placeId: channelId, authorId: user.user.id, content, attachment, replyToId });
    },
  ),

  Typing: hubMethod([text()], ({ house, user }, channelId) => {
    channelFor(house, user, channelId);
    for (const { userId, joinedChannels, tell } of house.hub.connections) {
      if (userId !== user.user.id && joinedChannels.has(channelId))
        tell('UserTyping', { channelId, userId: user.user.id });
    }
  }),
} satisfies HubMethods<MessageHubMethods>;
