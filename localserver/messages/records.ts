/*
 * Turns stored messages into the objects that clients receive. `toMessageBase` builds what channel
 * and direct messages share, and the two exported functions add their own fields. Names, reply
 * previews and the state of a poll are looked up at each conversion, so they show the present and
 * not the time of posting.
 */
import type { DirectMessage } from '#contract/chat/direct.ts';
import type { ChannelMessage, MessageBase, ReplyReference } from '#contract/chat/messages.ts';
import type { Database } from '../database.ts';
import { getAccount } from '../people/directory.ts';
import { isOver } from './polls.ts';
import { reactionList } from './reactions.ts';
import { getRepliedMessage } from './store.ts';
import type { StoredMessage } from './stored.ts';

function toReplyReference(database: Database, message: StoredMessage): ReplyReference {
  const original = getRepliedMessage(database, message);
  // If the original can't be found, the id stays while author and content become null, so the
  // message still counts as a reply.
  return {
    replyToId: message.replyToId,
    replyToAuthor: original ? getAccount(database, original.authorId).profile.displayName : null,
    replyToContent: original?.content ?? null,
  };
}

function toMessageBase(database: Database, message: StoredMessage): MessageBase {
  const { attachment } = message;
  // `closed` is worked out again with `isOver`, because the stored flag doesn't change when time
  // runs out: a poll that closes at 12:00 is sent as closed at 12:01. Reactions become a list,
  // since a Map would be lost in JSON.
  return {
    id: message.id,
    authorId: message.authorId,
    content: message.content,
    createdAt: message.createdAt,
    editedAt: message.editedAt,
    ...toReplyReference(database, message),
    forwardedFromName: message.forwardedFromName,
    poll: message.poll && { ...message.poll, closed: isOver(message.poll) },
    attachmentUrl: attachment?.url ?? null,
    attachmentName: attachment?.name ?? null,
    attachmentType: attachment?.type ?? null,
    attachmentSize: attachment?.size ?? null,
    attachmentAlt: attachment?.alt ?? null,
    attachmentSpoiler: attachment?.spoiler ?? false,
    reactions: reactionList(message.reactions),
    isPinned: message.isPinned,
    systemType: message.systemType,
  };
}

export function toChannelMessage(database: Database, message: StoredMessage): ChannelMessage {
  const { profile } = getAccount(database, message.authorId);
  // A relative image address is completed with this server's origin. A full address stays as it
  // is.
  return {
    ...toMessageBase(database, message),
    channelId: message.chatId,
    authorName: profile.userName,
    authorDisplayName: profile.displayName,
    authorAccentColor: profile.accentColor,
    replyCount: message.replyCount,
    embed: message.embed && {
      ...message.embed,
      imageUrl: message.embed.imageUrl && new URL(message.embed.imageUrl, database.origin).href,
    },
  };
}

export function toDirectMessage(database: Database, message: StoredMessage): DirectMessage {
  return {
    ...toMessageBase(database, message),
    conversationId: message.chatId,
    callDurationSeconds: message.callDurationSeconds,
  };
}
