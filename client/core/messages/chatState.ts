import type { ChannelMessage, OutgoingAttachment } from '#contract/talk/messages.ts';
import type { HubCommand } from '../hub/commands.ts';
import type { MessageHistories } from './histories.ts';
import type { UnreadByChat } from './unreadCounts.ts';

/** A message that the channel view should scroll to and highlight. */
type JumpTarget = { readonly channelId: string; readonly messageId: number };

/** The server refused the last message. `at` tells two notices with the same text apart. */
type SendNotice = { readonly channelId: string; readonly text: string; readonly at: number };

/** Maps are by channel id unless said otherwise. */
export type ChatData = {
  /** The hub is usable. */
  readonly connected: boolean;
  /** The hub has been up at least once. */
  readonly ready: boolean;
  /** The loaded messages, ascending by id. A message that did not change stays the same object. */
  readonly messages: Readonly<Record<string, readonly ChannelMessage[]>>;
  /** The channel's oldest message is loaded. */
  readonly historyComplete: Readonly<Record<string, boolean>>;
  /** The ids of those who are writing. */
  readonly typing: Readonly<Record<string, readonly string[]>>;
  readonly pinned: Readonly<Record<string, readonly ChannelMessage[]>>;
  readonly unread: UnreadByChat;
  /** The channel the user is looking at; null while the window is in the background. */
  readonly activeChannelId: string | null;
  readonly jumpTarget: JumpTarget | null;
  readonly sendNotice: SendNotice | null;
};

/**
 * What is sent shows only when the server's own event comes back. Where a failure matters to the person who acts, it
 * reaches the caller; the rest never fails.
 */
type ChatActions = {
  /** Hears the hub and starts it. Gives the function that ends it. */
  start(): () => void;

  send(
    channelId: string,
    content: string,
    attachment?: OutgoingAttachment | null,
    replyToId?: number | null,
  ): Promise<void>;
  readonly forward: HubCommand<'ForwardToChannel'>;
  readonly edit: HubCommand<'EditMessage'>;
  /** Also while the connection is away: then as soon as it is back. */
  readonly remove: HubCommand<'DeleteMessage'>;
  readonly addReaction: HubCommand<'AddReaction'>;
  readonly removeReaction: HubCommand<'RemoveReaction'>;
  /** Null minutes for no limit. */
  readonly createPoll: HubCommand<'CreatePoll'>;

  readonly pin: HubCommand<'PinMessage'>;
  readonly votePoll: HubCommand<'VotePoll'>;
  readonly addPollOption: HubCommand<'AddPollOption'>;
  readonly editPoll: HubCommand<'EditPoll'>;
  readonly endPoll: HubCommand<'EndPoll'>;
  readonly notifyTyping: HubCommand<'Typing'>;

  /** The channel's messages arrive live from now on. */
  join(channelId: string): Promise<void>;
  leave(channelId: string): Promise<void>;

  /** The newest messages are there. */
  isCurrent(channelId: string): boolean;
  /** Loads the newest page, unless it is there. Gives false when that fails. */
  loadHistory(channelId: string): Promise<boolean>;
  /** Loads the page before the oldest loaded message and gives the number of messages added. Can fail. */
  loadOlder(channelId: string): Promise<number>;
  /** What has been said there after the messages that `isOlder` knows. Can fail. */
  since(channelId: string, isOlder: (message: ChannelMessage) => boolean): Promise<readonly ChannelMessage[]>;
  loadPins(channelId: string): Promise<void>;

  /** Tells what the user is looking at, and that it is read. Null while they look elsewhere. */
  setActiveChannel(channelId: string | null): void;
  /** While the user reads older messages there, none are dropped. */
  holdHistory(channelId: string, isHeld: boolean): void;
  setJumpTarget(target: JumpTarget | null): void;
  markChannelAsRead(channelId: string): Promise<void>;
  /** Takes over the server's unread counts. */
  seedUnread(): Promise<void>;
  /** Loads again whatever may have been missed. */
  resync(): Promise<void>;
};

export type ChatState = ChatData & ChatActions;

/** What the handlers of the hub's events work with. */
export type ChatParts = {
  get(): ChatState;
  set(changes: Partial<ChatData>): void;
  readonly histories: MessageHistories<ChannelMessage>;
  readonly pins: { changed(channelId: string): Promise<void> };
  /** The server sends the channel's messages to this connection. */
  isJoined(channelId: string): boolean;
  /** The channel is open, even while the window is in the background. */
  isOpen(channelId: string): boolean;
  countUnread(channelId: string): void;
  /** A message has arrived before the user's eyes. */
  readAlong(channelId: string, messageId: number): Promise<void>;
};
