/*
 * Posts messages in channels and in conversations between two people, and spreads the news of
 * them. Both ways store the message with addMessage first, then mark it as read for its author,
 * send it over the hub and finally push to people who should hear of it elsewhere. Channel pushes
 * go to members named in the text, direct ones to the other person. Neither way calls
 * checkMessage, so callers have to reject empty messages themselves.
 */
import type { OutgoingAttachment } from '#contract/talk/messages.ts';
import { mentions } from '#rules/mentions.ts';
import { messagePreview } from '#rules/messagePreview.ts';
import { type Check, flag, number, optional, Refusal, record, text } from '../checks.ts';
import type { Account, House, StoredConversation, StoredMessage, StoredServer } from '../house.ts';
import { accountById } from '../people/directory.ts';
import { push } from '../people/push.ts';
import { may } from '../places/membership.ts';
import { otherThan } from './access.ts';
import { channelMessage, directMessage } from './records.ts';
import { addMessage, type NewMessage } from './store.ts';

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
  // Spaces and line breaks alone count as empty, but an attachment is enough without any text.
  if (!content.trim() && !attachment) throw new Refusal(400, 'The message is empty.');
}

/** People who are away still hear that somebody named them. */
function pushToMentioned(
  house: House,
  server: StoredServer,
  { placeId, authorId, content, attachment }: StoredMessage,
) {
  // Spares a walk through all members for messages that cannot name anybody.
  if (!content.includes('@')) return;
  const author = accountById(house, authorId).profile.displayName;
  for (const userId of server.members.keys()) {
    const member = accountById(house, userId);
    if (userId === authorId || !mentions(content, member.profile)) continue;
    push(house, member, {
      title: `${author} mentioned you`,
      body: messagePreview(content, attachment !== null),
      data: { type: 'channel', serverId: server.info.id, channelId: placeId },
    });
  }
}

/** Posts a message for those who have the channel open, and tells the other members that something was said. */
export function postInChannel(house: House, server: StoredServer, given: NewMessage) {
  const message = addMessage(house, given);
  const { placeId: channelId, authorId } = message;
  accountById(house, authorId).readUpTo.set(channelId, message.id);
  house.hub.tellChannel(channelId, 'MessageReceived', channelMessage(house, message));
  // This goes by connection, not by person: someone with the channel open on one device still gets
  // ServerActivity on another. Members who may not view channels are left out, so they don't learn
  // that something was said.
  for (const { userId, joinedChannels, tell } of house.hub.connections) {
    if (userId !== authorId && !joinedChannels.has(channelId) && may(server, userId, 'ViewChannels')) {
      tell('ServerActivity', { serverId: server.info.id, channelId });
    }
  }
  pushToMentioned(house, server, message);
}

export function announceJoin(house: House, server: StoredServer, user: Account) {
  // Takes the first text channel in the map's order. A server without one gets no announcement.
  const first = [...server.channels.values()].find(({ type }) => type === 'Text');
  const { displayName: content } = user.profile;
  if (first) {
    postInChannel(house, server, { placeId: first.id, authorId: user.id, content, systemType: 'join' });
  }
}

/** Posts a message for both people of a conversation. */
export function postDirect(
  house: House,
  conversation: StoredConversation,
  given: Omit<NewMessage, 'placeId'>,
) {
  // placeId comes after the spread, so the conversation decides where the message is stored.
  const message = addMessage(house, { ...given, placeId: conversation.id });
  const author = accountById(house, given.authorId);
  const reader = accountById(house, otherThan(conversation, author.id));
  author.readUpTo.set(conversation.id, message.id);
  house.hub.tellPeople(conversation.people, 'DirectMessageReceived', directMessage(house, message));
  // Muting stops the push only; the hub event above has already gone to both people. System
  // messages are never pushed from here.
  if (reader.muted.has(conversation.id) || message.systemType) return;
  push(house, reader, {
    title: author.profile.displayName,
    body: messagePreview(message.content, message.attachment !== null),
    data: { type: 'dm', conversationId: conversation.id },
  });
}
