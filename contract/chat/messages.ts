import { get, post } from '../endpoint.ts';
import { optional, TEXTS } from '../model.ts';
import type { Opaque } from '../opaque.ts';
import { channelPath } from '../pathArgs.ts';

export type Reaction = { readonly emoji: string; readonly userIds: readonly string[] };

export const REACTIONS = [{ emoji: 'text', userIds: TEXTS }] as const;

export type PollOption = { readonly id: Opaque; readonly text: string; readonly voterIds: readonly string[] };

/** The poll in a message. Each update replaces the whole record. */
export type Poll = {
  readonly id: Opaque;
  readonly question: string;
  readonly options: readonly PollOption[];
  readonly totalVotes: number;
  /** Null if the poll doesn't close on its own. */
  readonly closesAt: string | null;
  readonly closed: boolean;
  /** If true, everyone can add options. */
  readonly allowAdd: boolean;
  readonly creatorId: string;
};

/** An option of an edited poll. `id` is null for new options. */
export type PollOptionEdit = { readonly id: Opaque | null; readonly text: string };

export const POLL = {
  question: 'text',
  options: [{ text: 'text', voterIds: TEXTS }],
  totalVotes: 'number',
  closesAt: optional('time'),
} as const;

/** A rich card in a bot's message. */
export type MessageEmbed = {
  readonly category?: 'game' | 'loot' | 'earlyaccess';
  readonly color?: string;
  readonly authorName?: string;
  readonly title?: string;
  readonly url?: string;
  readonly description?: string;
  readonly fields?: readonly { readonly name: string; readonly value: string; readonly inline?: boolean }[];
  readonly tags?: readonly string[];
  readonly imageUrl?: string;
  readonly ctaUrl?: string;
  readonly ctaText?: string;
  readonly footerText?: string;
};

export const EMBED = { fields: optional([{ name: 'text', value: 'text' }]), tags: optional(TEXTS) } as const;

/** An attachment that is sent with a message. Attachments that aren't real files have size 0. */
export type OutgoingAttachment = {
  readonly url: string;
  readonly name: string;
  readonly type: string;
  readonly size: number;
  readonly alt?: string;
  readonly spoiler?: boolean;
};

/** If `replyToId` is set but `replyToAuthor` is null, the original message was deleted. */
export type ReplyReference = {
  readonly replyToId: number | null;
  readonly replyToAuthor: string | null;
  readonly replyToContent: string | null;
};

export type MessageBase = ReplyReference & {
  /** Increases in the order of sending. Unique across all channels. */
  readonly id: number;
  readonly authorId: string;
  readonly content: string;
  readonly createdAt: string;
  readonly editedAt: string | null;
  /** Name of the original author, if the message was forwarded. */
  readonly forwardedFromName: string | null;
  readonly poll: Poll | null;
  readonly attachmentUrl: string | null;
  readonly attachmentName: string | null;
  readonly attachmentType: string | null;
  readonly attachmentSize: number | null;
  readonly attachmentAlt: string | null;
  readonly attachmentSpoiler: boolean;
  readonly reactions: readonly Reaction[];
  readonly isPinned: boolean;
  /** Set on automatic notices, such as `join`. */
  readonly systemType: string | null;
};

/** The fields that every message must have. */
export const MESSAGE = { id: 'number', authorId: 'text' } as const;

export type ChannelMessage = MessageBase & {
  readonly channelId: string;
  readonly authorName: string;
  readonly authorDisplayName: string;
  readonly authorAccentColor: string | null;
  /** Number of replies in the message's thread. Missing counts as 0. */
  readonly replyCount?: number;
  readonly embed: MessageEmbed | null;
};

/** Empty filters aren't sent. */
type MessageSearch = {
  readonly q?: string;
  readonly channelId?: string;
  /** The author's name. */
  readonly from?: string;
  readonly hasAttachment?: boolean;
};

export type ReadReceiptEntry = {
  readonly messageId: number;
  readonly userId: string;
  readonly displayName: string;
};

type ReceiptKind = 'channel' | 'direct';

/** At most 100 messages per call. */
const seenMessages = (kind: ReceiptKind, targetId: string, messageIds: readonly number[]) => ({
  path: { kind, targetId },
  body: { messageIds },
});

export const messageEndpoints = {
  /** Returns up to 50 messages, oldest first. All of them are older than `before`. */
  history: get('/api/channels/{channelId}/messages', (channelId: string, before?: number) => ({
    path: { channelId },
    query: { before },
  })).answers<readonly ChannelMessage[]>(),
  channelPins: get('/api/channels/{channelId}/pins', channelPath).answers<readonly ChannelMessage[]>([
    MESSAGE,
  ]),
  /** Returns the message, followed by its replies. */
  thread: get(
    '/api/channels/{channelId}/messages/{messageId}/thread',
    (channelId: string, messageId: number) => ({ path: { channelId, messageId } }),
  ).answers<readonly ChannelMessage[]>([MESSAGE]),
  searchMessages: get('/api/servers/{serverId}/search', (serverId: string, filters: MessageSearch) => ({
    path: { serverId },
    query: {
      q: filters.q || undefined,
      channelId: filters.channelId || undefined,
      from: filters.from || undefined,
      hasAttachment: filters.hasAttachment || undefined,
    },
  })).answers<readonly ChannelMessage[]>([MESSAGE]),
  /** Marks all messages up to this one as read. The id is 0 if the client has loaded none. */
  markChannelRead: post('/api/channels/{channelId}/read', (channelId: string, messageId: number) => ({
    path: { channelId },
    body: { messageId },
  })),
  getReceipts: post('/api/receipts/{kind}/{targetId}/query', seenMessages).answers<
    readonly ReadReceiptEntry[]
  >([{ messageId: 'number', userId: 'text', displayName: 'name' }]),
  recordReceipts: post('/api/receipts/{kind}/{targetId}/read', seenMessages),
};

export type MessageHubMethods = {
  JoinChannel(channelId: string): void;
  LeaveChannel(channelId: string): void;
  SendMessage(
    channelId: string,
    content: string,
    attachment: OutgoingAttachment | null,
    replyToId: number | null,
  ): void;
  ForwardToChannel(
    channelId: string,
    content: string,
    attachment: OutgoingAttachment | null,
    fromName: string,
  ): void;
  EditMessage(messageId: number, content: string): void;
  DeleteMessage(channelId: string, messageId: number): void;
  AddReaction(messageId: number, emoji: string): void;
  RemoveReaction(messageId: number, emoji: string): void;
  PinMessage(messageId: number, pinned: boolean): void;
  Typing(channelId: string): void;
  CreatePoll(
    channelId: string,
    question: string,
    options: readonly string[],
    allowAdd: boolean,
    minutes: number | null,
  ): void;
  VotePoll(pollId: Opaque, optionId: Opaque): void;
  AddPollOption(pollId: Opaque, text: string): void;
  EditPoll(pollId: Opaque, question: string, allowAdd: boolean, options: readonly PollOptionEdit[]): void;
  EndPoll(pollId: Opaque): void;
};

/** A post about a free game mentioned a role that the user has subscribed to. */
export type BotRoleAlert = {
  readonly serverId: string;
  readonly channelId: string;
  readonly roleName: string;
  readonly source: string;
  readonly content: string;
};

/** Someone reacted to the user's message. */
export type ReactionNotice = {
  readonly serverId: string;
  readonly channelId: string;
  readonly reactorName: string;
  readonly emoji: string;
  readonly preview: string;
};

export type MessageHubEvents = {
  MessageReceived: [message: ChannelMessage];
  MessageEdited: [message: ChannelMessage];
  MessageDeleted: [deleted: { readonly channelId: string; readonly messageId: number }];
  MessageRejected: [refusal: { readonly channelId: string; readonly reason: string }];
  ReminderDue: [due: { readonly message: ChannelMessage }];
  BotRoleMention: [alert: BotRoleAlert];
  /** A message arrived in a channel that this connection hasn't joined. */
  ServerActivity: [activity: { readonly serverId: string; readonly channelId: string }];
  UserTyping: [typing: { readonly channelId: string; readonly userId: string }];
  ReactionsUpdated: [
    update: {
      readonly channelId: string;
      readonly messageId: number;
      readonly reactions: readonly Reaction[];
    },
  ];
  MessageReactionNotification: [notice: ReactionNotice];
  MessagePinChanged: [
    change: { readonly channelId: string; readonly messageId: number; readonly isPinned: boolean },
  ];
  PollUpdated: [update: { readonly channelId: string; readonly messageId: number; readonly poll: Poll }];
};
