import type { ChannelMessage } from '#contract/chat/messages.ts';
import type { HubCommand } from '../hub/commands.ts';
import type { Chats, ChatsActions, ChatsData } from './chats.ts';

/** A message that the channel view should scroll to and highlight. */
type JumpTarget = { readonly channelId: string; readonly messageId: number };

/** Why the server refused the last message. */
type SendNotice = { readonly channelId: string; readonly text: string };

export type ChatData = ChatsData<ChannelMessage> & {
  readonly connected: boolean;
  /** The live connection has been up at least once. */
  readonly ready: boolean;
  /** The unread counts are known. False again after a lost connection or a sleep, until the server has sent new ones. */
  readonly isCounted: boolean;
  /** The channel the user is looking at. Null while the window is in the background. */
  readonly activeId: string | null;
  readonly jumpTarget: JumpTarget | null;
  readonly sendNotice: SendNotice | null;
};

type ChatActions = ChatsActions<ChannelMessage> & {
  /** Connects the hub and subscribes to its events. Returns a function that stops it. */
  start(): () => void;
  readonly editPoll: HubCommand<'EditPoll'>;

  /** Joins the channel, so that its messages arrive live. */
  join(channelId: string): Promise<void>;

  /**
   * Call this with the channel the user is looking at, or with null when they look elsewhere. The channel is marked as
   * read once its end is visible.
   */
  setActiveChannel(channelId: string | null): void;
  setJumpTarget(target: JumpTarget | null): void;
  markChannelAsRead(channelId: string): Promise<void>;
  /** Loads the server's unread counts. */
  seedUnread(): Promise<void>;
  /** Loads the unread counts and all loaded messages again, because events may have been missed. */
  resync(): Promise<void>;
};

export type ChatState = ChatData & ChatActions;

/** Passed to the handlers of hub events. */
export type ChatParts = Chats<ChannelMessage> & {
  get(): ChatState;
  set(changes: Partial<ChatData>): void;
  /** True if the server sends the channel's messages to this connection. */
  isJoined(channelId: string): boolean;
  /** True if the channel is open, even while the window is in the background. */
  isOpen(channelId: string): boolean;
};
