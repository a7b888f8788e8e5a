/*
 * Describes direct conversations as client and server exchange them. Lists, history, pins,
 * backgrounds and read marks are HTTP endpoints, whereas sending, editing, reactions, polls and
 * typing are hub methods. Changes arrive as hub events, and each of them carries the id of its
 * conversation. The objects passed to `answers` state the form of a response at run time, next to
 * its type, and have to be kept in step with it.
 */
import { get, patch, post } from '../endpoint.ts';
import type { Opaque } from '../opaque.ts';
import { conversationPath } from '../pathArgs.ts';
import { PERSON, type PublicUser } from '../people/session.ts';
import { MESSAGE, type MessageBase, type OutgoingAttachment, type Poll, type Reaction } from './messages.ts';

/**
 * Has no unread count. Counts are kept apart, by conversation id.
 */
export type DirectConversation = {
  readonly id: string;
  /** The other person in the conversation. */
  readonly user: PublicUser;
  /** Preview of the newest message. Can be empty. */
  readonly lastMessage: string;
  /**
   * Can be missing, and `CONVERSATION` doesn't mention it, so code that sorts or shows it has to
   * cope without it.
   */
  readonly lastAt?: string;
  /**
   * Null if the conversation has no background.
   */
  readonly backgroundUrl: string | null;
};

/**
 * Names its conversation, because one event delivers the new messages of all conversations.
 */
export type DirectMessage = MessageBase & {
  readonly conversationId: string;
  /** Only set on notices about answered calls. */
  readonly callDurationSeconds: number | null;
};

/**
 * Media types of attachments that aren't files. Invites identify a room or channel in the attachment's
 * address, which is never loaded.
 */
export const BUZZ_MIME = 'application/quorvel.buzz';
export const DEN_INVITE_MIME = 'application/quorvel.den-invite';
export const VOICE_INVITE_MIME = 'application/quorvel.voice-invite';

/**
 * Shared by marking as read and as unread, so that both calls take the same arguments in the same
 * order.
 */
const messageInConversation = (conversationId: string, messageId: number) => ({
  path: { conversationId },
  body: { messageId },
});

/**
 * Used for the list and for `openDm`, so both give conversations of the same form. `as const`
 * keeps the words as literal types; otherwise they would widen to `string`.
 */
const CONVERSATION = {
  id: 'text',
  user: PERSON,
  // The preview can be the name of a file, so invisible characters are removed.
  lastMessage: 'name',
  backgroundUrl: 'text or null',
} as const;

export const directEndpoints = {
  conversations: get('/api/dms').answers<readonly DirectConversation[]>([CONVERSATION]),
  /** Returns the existing conversation with that user, or a new one. */
  openDm: post('/api/dms', (userId: string) => ({ body: { userId } })).answers<DirectConversation>(
    CONVERSATION,
  ),
  dmHistory: get('/api/dms/{conversationId}/messages', (conversationId: string, before?: number) => ({
    path: { conversationId },
    query: { before },
  })).answers<readonly DirectMessage[]>(),
  dmPins: get('/api/dms/{conversationId}/pins', conversationPath).answers<readonly DirectMessage[]>([
    MESSAGE,
  ]),
  /** Null removes the background. */
  setDmBackground: patch(
    '/api/dms/{conversationId}/background',
    (conversationId: string, url: string | null) => ({ path: { conversationId }, body: { url } }),
  ).answers<{ readonly backgroundUrl: string | null }>({ backgroundUrl: 'text or null' }),
  markDirectRead: post('/api/dms/{conversationId}/read', messageInConversation),
  /** Marks the message and all later ones as unread. */
  markDirectUnread: post('/api/dms/{conversationId}/unread', messageInConversation),
};

/** Someone nudged the user. */
export type BuzzEvent = { readonly from: PublicUser; readonly conversationId: string };

/**
 * None of these returns a value, so the sender of a message doesn't get its id back from the call.
 */
export type DirectHubMethods = {
  SendDirectMessage(
    conversationId: string,
    content: string,
    attachment: OutgoingAttachment | null,
    replyToId: number | null,
  ): void;
  /**
   * Names the source in `fromName` instead of taking a `replyToId`, so a forwarded message can't
   * be a reply as well.
   */
  ForwardToDirect(
    conversationId: string,
    content: string,
    attachment: OutgoingAttachment | null,
    fromName: string,
  ): void;
  EditDirectMessage(messageId: number, content: string): void;
  DeleteDirectMessage(conversationId: string, messageId: number): void;
  AddDirectReaction(messageId: number, emoji: string): void;
  RemoveDirectReaction(messageId: number, emoji: string): void;
  /**
   * One method for both directions: false unpins the message. Reactions have a pair of methods
   * instead.
   */
  PinDirectMessage(messageId: number, pinned: boolean): void;
  DirectTyping(conversationId: string): void;
  CreateDirectPoll(
    conversationId: string,
    question: string,
    options: readonly string[],
    allowAdd: boolean,
    minutes: number | null,
  ): void;
  /**
   * Polls are addressed by their own id, without conversation or message. `DirectPollUpdated`
   * names both, so that the message with the poll can be found.
   */
  VoteDirectPoll(pollId: Opaque, optionId: Opaque): void;
  AddDirectPollOption(pollId: Opaque, text: string): void;
  EndDirectPoll(pollId: Opaque): void;
  BuzzDirect(conversationId: string): void;
};

/**
 * Each entry is the argument list of a handler, here always a single object.
 */
export type DirectHubEvents = {
  DirectMessageReceived: [message: DirectMessage];
  DirectMessageEdited: [message: DirectMessage];
  DirectMessageDeleted: [deleted: { readonly conversationId: string; readonly messageId: number }];
  /**
   * Shares its name with the hub method that reports the user's own typing. It doesn't say who
   * types, as there is only one other person in the conversation.
   */
  DirectTyping: [typing: { readonly conversationId: string }];
  DirectPinChanged: [
    change: { readonly conversationId: string; readonly messageId: number; readonly isPinned: boolean },
  ];
  DirectReactionsUpdated: [
    update: {
      readonly conversationId: string;
      readonly messageId: number;
      readonly reactions: readonly Reaction[];
    },
  ];
  DirectPollUpdated: [
    update: { readonly conversationId: string; readonly messageId: number; readonly poll: Poll },
  ];
  /**
   * Meant for showing a notice: it has a name and a preview but no message id. The reactions of
   * the message itself change through `DirectReactionsUpdated`.
   */
  DirectMessageReactionNotification: [
    notice: {
      readonly conversationId: string;
      readonly reactorName: string;
      readonly emoji: string;
      readonly preview: string;
    },
  ];
  DirectBuzzReceived: [buzz: BuzzEvent];
  /**
   * Reports the background only; null means that it was removed.
   */
  ConversationUpdated: [update: { readonly conversationId: string; readonly backgroundUrl: string | null }];
};
