import type { DirectMessage } from '#contract/chat/direct.ts';
import type {
  ChannelMessage,
  MessageBase,
  OutgoingAttachment,
  PollOptionEdit,
} from '#contract/chat/messages.ts';

/** A message of any conversation. What only one kind of them tells of is absent in the others. */
export type Message = MessageBase &
  Partial<
    Pick<ChannelMessage, 'authorName' | 'authorDisplayName' | 'authorAccentColor' | 'embed' | 'replyCount'> &
      Pick<DirectMessage, 'callDurationSeconds'>
  >;

/** The message that is replied to. */
export type RepliedMessage = Pick<Message, 'id' | 'authorId' | 'authorDisplayName'>;

/** What is known at this moment. A part that did not change stays the same object. */
export type ConversationState = {
  /** The hub is usable. */
  readonly connected: boolean;
  /** How many messages are unread is known. */
  readonly isCounted: boolean;
  /** The loaded messages, ascending by id. */
  readonly messages: readonly Message[];
  /** The oldest message is loaded. */
  readonly isComplete: boolean;
  /** The ids of those who are writing. */
  readonly typing: readonly string[];
  /** Null until they have been loaded. */
  readonly pinned: readonly Message[] | null;
  /** Why the server did not take the last message, for a few seconds. */
  readonly refusal: string;
  /** A message that something outside asks to be shown. */
  readonly jumpTarget: number | null;
};

/** What a list of messages needs. */
export type ReadableConversation = {
  readonly id: string;
  state(): ConversationState;
  /** Calls back after every change, of this or another conversation. Returns the end. */
  subscribe(onChange: () => void): () => void;
  /** How many messages are unread. */
  unread(): number;
  /** All that is loaded is as the server has it, the newest messages among it. */
  isCurrent(): boolean;
  /** The newest messages are there, or those that the user may read. Older ones may still be loaded again. */
  hasNewest(): boolean;
  /**
   * Loads the newest page, unless it is there, and lets messages arrive live. Gives false when that fails, and null when the
   * server refuses it.
   */
  open(): Promise<boolean | null>;
  /** While the user reads older messages, none are dropped, however many new ones have been missed. */
  hold(isHeld: boolean): void;
  /** The end is in view: only then does the conversation become read. Gives the function to call when that is over. */
  follow(): () => void;
  /** Loads the page before the oldest loaded message and gives the number of messages added. Can fail. */
  loadOlder(): Promise<number>;
};

/**
 * One open chat, whatever its kind: all that the views of messages know of it. What is sent or changed shows only when
 * the server's own event comes back, and fails with its reason. Deleting, pins, reactions, votes and the end of a poll wait
 * for the connection while that is away.
 */
export type Conversation = ReadableConversation & {
  readonly kind: 'channel' | 'direct';

  /** Fails with the server's reason when the message was refused. */
  send(content: string, attachment?: OutgoingAttachment | null, replyToId?: number | null): Promise<void>;
  /** Posts here what somebody has said elsewhere. */
  forward(content: string, attachment: OutgoingAttachment | null, fromName: string): Promise<void>;
  edit(messageId: number, content: string): Promise<void>;
  remove(messageId: number): Promise<void>;
  /** Gives a reaction, or takes the user's own back. */
  react(messageId: number, emoji: string, isMine: boolean): Promise<void>;

  pin(messageId: number, pinned: boolean): Promise<void>;
  /** Can fail. */
  loadPins(): Promise<void>;
  /** This message and what others have said after it count as unread again. Null where that cannot be asked for. */
  readonly markUnread: ((messageId: number) => Promise<void>) | null;
  /** To be called with every change of the text. */
  sendTyping(): void;
  /** Asks the view of this conversation to show a message. */
  show(messageId: number): void;
  /** The message that was asked for is being shown. */
  endJump(): void;
  readonly polls: ConversationPolls;
};

export type ConversationPolls = {
  /** Null minutes for no limit. */
  create(
    question: string,
    options: readonly string[],
    allowAdd: boolean,
    minutes: number | null,
  ): Promise<void>;
  vote(pollId: string, optionId: string): Promise<void>;
  addOption(pollId: string, text: string): Promise<void>;
  end(pollId: string): Promise<void>;
  /** Null where polls cannot be changed. */
  readonly edit:
    | ((
        pollId: string,
        question: string,
        allowAdd: boolean,
        options: readonly PollOptionEdit[],
      ) => Promise<void>)
    | null;
};

/** Names a conversation. */
export type ChatRef = Pick<Conversation, 'kind' | 'id'>;

/** Shared, so that a conversation without messages does not seem to change with every look. */
export const NO_MESSAGES: readonly Message[] = [];
export const NO_USER_IDS: readonly string[] = [];
