/*
 * Checks outgoing messages and delivers them to channels and direct conversations. Both kinds of
 * posting store the message first, convert it for clients, run the flood check, send it over the
 * hub and finish with push notifications. Access and slowmode aren't checked here, so callers have
 * to do that before posting.
 */
import type { ChannelMessage, OutgoingAttachment } from '#contract/chat/messages.ts';
import { type Check, flag, Invalid, number, optional, record, text } from '#rules/checks.ts';
import { isBlank } from '#rules/text/cleanName.ts';
import { isMentioned } from '#rules/text/mentions.ts';
import { getMessageBody } from '#rules/text/messagePreview.ts';
import { Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import { checkForFlood } from '../installation/record/alerts.ts';
import { GIF_FILE } from '../library/gifs.ts';
import type { Account } from '../people/accounts.ts';
import { getAccount } from '../people/directory.ts';
import { push } from '../people/push.ts';
import { getViewers, isAllowed } from '../places/membership.ts';
import type { StoredServer } from '../places/stored.ts';
import { getOtherPersonId } from './access.ts';
import { toChannelMessage, toDirectMessage } from './records.ts';
import { addMessage, type NewMessage } from './store.ts';
import type { StoredConversation } from './stored.ts';

/** Accepts a file on this server, or a GIF. Files on other sites would let those sites track who reads the message. */
const uploadOrGif: Check<string> = (value, name) => {
  // The length is checked first. An address that starts with http: or https:, in any letter case,
  // must then match `GIF_FILE`.
  const url = text(2000)(value, name);
  if (/^https?:/i.test(url) && !GIF_FILE.test(url)) throw new Invalid('Attachments must be uploaded first.');
  return url;
};

export const attachmentCheck: Check<OutgoingAttachment> = record({
  url: uploadOrGif,
  name: text(300),
  type: text(100),
  size: number,
  alt: optional(text(1000)),
  spoiler: optional(flag),
});

/**
 * An attachment is enough by itself; text is only required without one.
 */
export function checkMessage(content: string, attachment: OutgoingAttachment | null) {
  if (isBlank(content) && !attachment) throw new Refusal(400, 'Write something first.');
}

/** Sends push notifications to mentioned people who are away. */
function pushToMentioned(database: Database, server: StoredServer, message: ChannelMessage) {
  const { channelId, authorId, authorDisplayName, content } = message;
  // Saves looking up every viewer's account for messages that can't mention anyone.
  if (!content.includes('@')) return;
  for (const userId of getViewers(server)) {
    const member = getAccount(database, userId);
    // Skips the author and anyone who has blocked the author. The loop goes through people, not
    // mentions, so naming someone twice doesn't notify them twice.
    if (userId === authorId || member.blocked.has(authorId) || !isMentioned(content, member.profile))
      continue;
    push(database, member, {
      title: `${authorDisplayName} mentioned you`,
      body: getMessageBody(message),
      data: { type: 'channel', serverId: server.info.id, channelId },
    });
  }
}

/** Posts a message to everyone who has the channel open, and notifies the other members that there is something new. */
export function postInChannel(database: Database, server: StoredServer, given: NewMessage) {
  // Stored first, so that everyone is sent the same finished message.
  const message = toChannelMessage(database, addMessage(database, given));
  const { channelId, authorId } = message;
  checkForFlood(database, getAccount(database, authorId));
  database.hub.sendToChannel(channelId, 'MessageReceived', message);
  for (const { userId, joinedChannels, send } of database.hub.connections) {
    if (userId === authorId || getAccount(database, userId).blocked.has(authorId)) continue;
    // Connections that have joined the channel are left out, because they are sent the message
    // itself. The test is per connection: someone with the channel open on one device still gets
    // `ServerActivity` on another.
    if (!joinedChannels.has(channelId) && isAllowed(server, userId, 'ViewChannels')) {
      send('ServerActivity', { serverId: server.info.id, channelId });
    }
  }
  pushToMentioned(database, server, message);
}

export function announceJoin(database: Database, server: StoredServer, user: Account) {
  // Takes the first text channel in the map's order. A server without one gets no announcement.
  const first = [...server.channels.values()].find(({ type }) => type === 'Text');
  const { displayName: content } = user.profile;
  if (first) {
    postInChannel(database, server, { chatId: first.id, authorId: user.id, content, systemType: 'join' });
  }
}

export function postDirect(
  database: Database,
  conversation: StoredConversation,
  given: Omit<NewMessage, 'chatId'>,
) {
  // Conversations use the same message store as channels, with the conversation's id as `chatId`.
  const message = toDirectMessage(database, addMessage(database, { ...given, chatId: conversation.id }));
  const author = getAccount(database, given.authorId);
  const reader = getAccount(database, getOtherPersonId(conversation, author.id));
  checkForFlood(database, author);
  database.hub.sendToPeople(conversation.people, 'DirectMessageReceived', message);
  // Muting only stops the push notification: the message has already gone to both people's
  // connections. System messages don't cause a push either.
  if (reader.muted.has(conversation.id) || message.systemType) return;
  push(database, reader, {
    title: author.profile.displayName,
    body: getMessageBody(message),
    data: { type: 'dm', conversationId: conversation.id },
  });
}
