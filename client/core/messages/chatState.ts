import type { ChannelMessage } from '#contract/chat/messages.ts';
import type { HubCommand } from '../hub/commands.ts';
import type { Chats, ChatsActions, ChatsData } from './chats.ts';

/** A message that the channel view should scroll to and highlight. */
type JumpTarget = { readonly channelId: string; readonly messageId: number };

/** The server refused the last message. `at` tells two notices with the same text apart. */
type SendNotice = { readonly channelId: string; readonly text: string; readonly at: number };

export type ChatData = ChatsData<ChannelMessage> & {
  /** The hub is usable. */
  readonly connected: boolean;
  /** The hub has been up at least once. */
  readonly ready: boolean;
  /** The server has told once what is unread. */
  readonly isCounted: boolean;
  /** The channel the user is looking at; null while the window is in the background. */
  readonly activeId: string | null;
  readonly jumpTarget: JumpTarget | null;
  readonly sendNotice: SendNotice | null;
};

type ChatActions = ChatsActions<ChannelMessage> & {
  /** Hears the hub and starts it. Gives the function that ends it. */
  start(): () => void;
  readonly editPoll: HubCommand<'EditPoll'>;

  /** The channel's messages arrive live from now on. */
  join(channelId: string): Promise<void>;
  leave(channelId: string): Promise<void>;

  /** Tells what the user is looking at: that is read as soon as its end is in view. Null while they look elsewhere. */
  setActiveChannel(channelId: string | null): void;
  setJumpTarget(target: JumpTarget | null): void;
  markChannelAsRead(channelId: string): Promise<void>;
  /** Takes over the server's unread counts. */
  seedUnread(): Promise<void>;
  /** Loads again whatever may have been missed. */
  resync(): Promise<void>;
};

export type ChatState = ChatData & ChatActions;

/** What the handlers of the hub's events work with. */
export type ChatParts = Chats<ChannelMessage> & {
  get(): ChatState;
  set(changes: Partial<ChatData>): void;
  /** The server sends the channel's messages to this connection. */
  isJoined(channelId: string): boolean;
  /** The channel is open, even while the window is in the background. */
  isOpen(channelId: string): boolean;
};
