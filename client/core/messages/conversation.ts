import type { DirectMessage } from '#contract/chat/direct.ts';
import type {
  ChannelMessage,
  MessageBase,
  OutgoingAttachment,
  PollOptionEdit,
} from '#contract/chat/messages.ts';
import type { Opaque } from '#contract/opaque.ts';

/** A message of any conversation. Fields that only one kind of conversation has are absent in the others. */
export type Message = MessageBase &
  Partial<
    Pick<ChannelMessage, 'authorName' | 'authorDisplayName' | 'authorAccentColor' | 'embed' | 'replyCount'> &
      Pick<DirectMessage, 'callDurationSeconds'>
  >;

/** The message that the user is replying to. */
export type RepliedMessage = Pick<Message, 'id' | 'authorId' | 'authorDisplayName'>;

/** The current state. Unchanged parts stay the same objects. */
export type ConversationState = {
  readonly connected: boolean;
  /** The number of unread messages is known. */
  readonly isCounted: boolean;
  /** The loaded messages, ascending by id. */
  readonly messages: readonly Message[];
  /** True if the oldest message is loaded. */
  readonly isComplete: boolean;
  /** The ids of people who are typing. */
  readonly typing: readonly string[];
  /** Null until loaded. */
  readonly pinned: readonly Message[] | null;
  /** Why the server refused the last message. Empty again after a few seconds. */
  readonly refusal: string;
  /** The id of a message that the view should scroll to. */
  readonly jumpTarget: number | null;
};

/** The part of a conversation that a message list needs. */
export type ReadableConversation = {
  readonly id: string;
  state(): ConversationState;
  /** Calls back after every change, even in other conversations. Returns a function that unsubscribes. */
  subscribe(onChange: () => void): () => void;
  unread(): number;
  /** True if the newest messages are loaded, and no change to any loaded message may have been missed. */
  isCurrent(): boolean;
  /**
   * True if the newest messages are loaded, or the user isn't allowed to load them. Older messages may still be reloading.
   */
  hasNewest(): boolean;
  /**
   * Loads the newest page, unless it is loaded, and lets new messages arrive live. Returns false on failure, and
   * null if the server refuses.
   */
  open(): Promise<boolean | null>;
  /**
   * Call this with true while the user is reading older messages or editing one, so that no loaded messages are dropped,
   * however many new ones have been missed.
   */
  keepLoaded(isKept: boolean): void;
  /**
   * Call this when the end of the conversation becomes visible: only then is it marked as read. Returns a function to call
   * when the end is no longer visible.
   */
  markEndVisible(): () => void;
  /** Loads the page before the oldest loaded message. Returns the number of added messages. Rejects on failure. */
  loadOlder(): Promise<number>;
};

/**
 * An open channel or direct conversation: everything the message views know about it. Sent messages and changes appear only
 * when the server's event arrives. If they fail, the call rejects with the reason.
 */
export type Conversation = ReadableConversation & {
  readonly kind: 'channel' | 'direct';

  /** Rejects with the server's reason if the message is refused. */
  send(content: string, attachment?: OutgoingAttachment | null, replyToId?: number | null): Promise<void>;
  /** Forwards someone's message to this conversation. */
  forward(content: string, attachment: OutgoingAttachment | null, fromName: string): Promise<void>;
  edit(messageId: number, content: string): Promise<void>;
  remove(messageId: number): Promise<void>;
  /** Adds a reaction, or removes the user's own. */
  react(messageId: number, emoji: string, isMine: boolean): Promise<void>;

  pin(messageId: number, pinned: boolean): Promise<void>;
  /** Rejects on failure. */
  loadPins(): Promise<void>;
  /**
   * Counts this message, and what others have written after it, as unread again. Null if this kind of
   * conversation can't do that.
   */
  readonly markUnread: ((messageId: number) => Promise<void>) | null;
  /** Call this whenever the user changes the text of their message. */
  sendTyping(): void;
  /** Scrolls the view of this conversation to a message. */
  show(messageId: number): void;
  /** Call this when the view shows the requested message. */
  endJump(): void;
  readonly polls: ConversationPolls;
};

export type ConversationPolls = {
  /** `minutes` is null for a poll without a time limit. */
  create(
    question: string,
    options: readonly string[],
    allowAdd: boolean,
    minutes: number | null,
  ): Promise<void>;
  vote(pollId: Opaque, optionId: Opaque): Promise<void>;
  addOption(pollId: Opaque, text: string): Promise<void>;
  end(pollId: Opaque): Promise<void>;
  /** Null if polls can't be changed. */
  readonly edit:
    | ((
        pollId: Opaque,
        question: string,
        allowAdd: boolean,
        options: readonly PollOptionEdit[],
      ) => Promise<void>)
    | null;
};

export type ChatRef = Pick<Conversation, 'kind' | 'id'>;

/** Shared, because a new empty list on every call would look like a change. */
export const NO_MESSAGES: readonly Message[] = [];
export const NO_USER_IDS: readonly string[] = [];
