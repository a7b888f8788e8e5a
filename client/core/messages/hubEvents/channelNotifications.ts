/*
 * Builds the notification objects for what happens in server channels: messages, reminders, bot
 * role alerts, table entries and reactions. The functions only return an object; showing it is
 * left to the caller. Most take the event together with a MessageContext, from which two small
 * helpers derive the server name in the title and the target to open. Group keys decide which
 * notifications belong together, so messages and text-less activity of one channel share a key.
 */
import type { TableEntryNotice } from '#contract/chat/channelTables.ts';
import type { BotRoleAlert, ChannelMessage, ReactionNotice } from '#contract/chat/messages.ts';
import type { NavTarget } from '#contract/navTarget.ts';
import { isSystemBot } from '#rules/systemBot.ts';
import { getMessageBody, messagePreview } from '#rules/text/messagePreview.ts';
import type { AppNotification } from '../../notifications/notificationRules.ts';
import { isBlocked } from '../../people/blocks.ts';

/** A channel with its server, if known. */
export type MessageContext = {
  readonly channelId: string;
  /**
   * Without this id a notification gets no target, because a channel target needs both ids.
   */
  readonly serverId?: string;
  readonly serverName?: string;
};

/** Notifications with the same key are grouped. A channel's messages and its table have separate keys. */
export const getChannelGroupKey = (channelId: string) => `channel:${channelId}`;
export const getTableGroupKey = (channelId: string) => `channel-table:${channelId}`;

/**
 * An empty server id counts as unknown too, so the result is undefined rather than a target with
 * half of its data.
 */
const getTarget = ({ serverId, channelId }: MessageContext): NavTarget | undefined =>
  serverId ? { type: 'channel', serverId, channelId } : undefined;

/**
 * With the server name "Chess", "New message" becomes "New message · Chess". A missing or empty
 * name leaves the text as it is.
 */
const atServer = (text: string, { serverName }: MessageContext) =>
  serverName ? `${text} · ${serverName}` : text;

/**
 * A mention changes more than the title: the kind becomes "mention", and both isMessage and isBot
 * are false, even if the system bot wrote it. The group's label and noun depend on the author
 * alone.
 */
export function createMessageNotification(
  message: ChannelMessage,
  where: MessageContext,
  mentioned: boolean,
): AppNotification {
  const { authorId, authorDisplayName, systemType, channelId } = message;
  const isBot = isSystemBot(authorId);
  return {
    title: atServer(mentioned ? `${authorDisplayName} mentioned you` : authorDisplayName, where),
    body: getMessageBody(message),
    kind: mentioned ? 'mention' : 'message',
    // The event for the new member already plays a sound.
    isSilent: systemType === 'join',
    isMessage: !mentioned,
    fromServerChannel: true,
    target: getTarget(where),
    groupKey: getChannelGroupKey(channelId),
    groupLabel: isBot ? `🎮 ${authorDisplayName}` : (where.serverName ?? 'New messages'),
    groupNoun: isBot ? 'free games' : 'messages',
    isBot: isBot && !mentioned,
  };
}

/**
 * The text of a blocked author is replaced here, because a reminder can come due for a message
 * whose author is blocked by then.
 */
export function createReminderNotification(message: ChannelMessage, where: MessageContext): AppNotification {
  return {
    title: `Reminder from ${message.authorDisplayName}`,
    body: isBlocked(message.authorId) ? 'Blocked message' : getMessageBody(message),
    kind: 'mention',
    target: getTarget(where),
  };
}

export function createBotRoleNotification(
  { serverId, source, roleName, content }: BotRoleAlert,
  where: MessageContext,
): AppNotification {
  // The key names the server and the source instead of the channel, so alerts from one source
  // share a group across the channels of a server.
  return {
    title: atServer(`Free Games · ${roleName} alerts`, where),
    body: messagePreview(content, false),
    kind: 'mention',
    fromServerChannel: true,
    target: getTarget(where),
    groupKey: `bot-role:${serverId}:${source}`,
    groupLabel: `Free Games · ${roleName}`,
    groupNoun: 'alerts',
    isBot: true,
  };
}

/** For channels that this connection hasn't joined, the server only announces a new message, without its text. */
export function createActivityNotification(where: MessageContext): AppNotification {
  return {
    title: atServer('New message', where),
    body: 'New activity in a channel',
    kind: 'notify',
    isMessage: true,
    fromServerChannel: true,
    target: getTarget(where),
    groupKey: getChannelGroupKey(where.channelId),
    groupLabel: where.serverName ?? 'New messages',
  };
}

/**
 * The entry brings its own channel and server names, so no context is passed in. Channel "recipes"
 * on server "Kitchen" gives the place "recipes · Kitchen", used in the title and as the group
 * label.
 */
export function createTableEntryNotification(entry: TableEntryNotice): AppNotification {
  const { serverId, channelId, channelName, serverName, authorName, entryTitle } = entry;
  const place = serverName ? `${channelName} · ${serverName}` : channelName;
  return {
    title: `${authorName} added an entry · ${place}`,
    body: entryTitle ? `#${channelName}: ${entryTitle}` : `A new entry was added to #${channelName}.`,
    kind: 'notify',
    fromServerChannel: true,
    target: getTarget({ serverId, channelId }),
    groupKey: getTableGroupKey(channelId),
    groupLabel: place,
    groupNoun: 'entries',
  };
}

/** Shown even to users who only want mentions, because it is about their own message. */
export function createReactionNotification(
  { reactorName, emoji, preview }: ReactionNotice,
  where: MessageContext,
): AppNotification {
  // An empty preview also gets the general text, which is why the body falls back with || and not
  // with ??.
  return {
    title: atServer(`${reactorName} reacted ${emoji}`, where),
    body: preview || 'Reacted to your message',
    kind: 'notify',
    target: getTarget(where),
  };
}
