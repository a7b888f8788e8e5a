import type { DirectConversation, DirectMessage } from '#contract/talk/direct.ts';
import type { OutgoingAttachment } from '#contract/talk/messages.ts';
import type { HubCommand } from '../hub/commands.ts';
import type { MessageHistories } from './histories.ts';
import type { UnreadByChat } from './unreadCounts.ts';

/** Maps are by conversation id. */
export type SocialData = {
  /** The conversations are known: an empty list means that there are none. */
  readonly loaded: boolean;
  /** They could not be loaded the last time, and are not known. */
  readonly failed: boolean;
  readonly conversations: readonly DirectConversation[];
  readonly activeConvoId: string | null;
  /** The loaded messages, ascending by id. A message that did not change stays the same object. */
  readonly dmMessages: Readonly<Record<string, readonly DirectMessage[]>>;
  readonly dmHistoryComplete: Readonly<Record<string, boolean>>;
  /** The other person is writing. */
  readonly dmTyping: Readonly<Record<string, boolean>>;
  readonly dmPinned: Readonly<Record<string, readonly DirectMessage[]>>;
  readonly unread: UnreadByChat;
  /** What `unread` said when the conversation was last opened: there the new messages begin. */
  readonly openUnread: UnreadByChat;
};

/** What is sent shows only when the server's own event comes back. */
type SocialActions = {
  /** Loads, and hears the hub. Gives the function that ends it. */
  start(): () => void;
  /** Loads the conversations. Never fails. */
  load(): Promise<void>;

  /** Finds or begins the conversation with that person, and shows nothing of it. Null when there can be none. */
  openDm(userId: string): Promise<string | null>;
  selectConvo(conversationId: string | null): Promise<void>;
  /** It is no longer on screen. Whoever comes back without choosing it again begins at what is new then. */
  leaveConvo(conversationId: string): void;
  /** The newest messages are there. */
  isDmCurrent(conversationId: string): boolean;
  /** While the user reads older messages there, none are dropped. */
  holdDmHistory(conversationId: string, isHeld: boolean): void;
  /** Loads the newest page, unless it is there. Gives false when that fails. */
  loadDmHistory(conversationId: string): Promise<boolean>;
  /** Loads the page before the oldest loaded message and gives the number of messages added. Can fail. */
  loadOlderDm(conversationId: string): Promise<number>;
  /** What has been said there after the messages that `isOlder` knows. Can fail. */
  dmSince(
    conversationId: string,
    isOlder: (message: DirectMessage) => boolean,
  ): Promise<readonly DirectMessage[]>;
  loadDmPins(conversationId: string): Promise<void>;
  /** Loads again whatever may have been missed. */
  resyncDms(): Promise<void>;

  /** Takes over the server's unread counts, asked for at `askedAt`. Gives false when they must be asked for again. */
  setUnread(counts: UnreadByChat, askedAt: number): boolean;
  /** The user has the conversation before their eyes: what is on screen there is read. */
  markConvoSeen(conversationId: string): Promise<void>;
  /** The message and all after it count as unread again. */
  markDmUnread(conversationId: string, messageId: number): Promise<void>;
  /** Null for no background. Gives null, or the text that says why not. */
  setDmBackground(conversationId: string, url: string | null): Promise<string | null>;

  /** The caller is told of every failure. */
  sendDm(
    conversationId: string,
    content: string,
    attachment?: OutgoingAttachment | null,
    replyToId?: number | null,
  ): Promise<void>;
  readonly forwardDm: HubCommand<'ForwardToDirect'>;
  /** Null minutes for no limit. */
  readonly createDmPoll: HubCommand<'CreateDirectPoll'>;
  readonly editDm: HubCommand<'EditDirectMessage'>;
  /** Also while the connection is away: then as soon as it is back. */
  readonly deleteDm: HubCommand<'DeleteDirectMessage'>;

  readonly voteDmPoll: HubCommand<'VoteDirectPoll'>;
  readonly addDmPollOption: HubCommand<'AddDirectPollOption'>;
  readonly endDmPoll: HubCommand<'EndDirectPoll'>;
  readonly notifyDmTyping: HubCommand<'DirectTyping'>;
  readonly pinDm: HubCommand<'PinDirectMessage'>;
  toggleDmReaction(messageId: number, emoji: string, remove: boolean): Promise<void>;
};

export type SocialState = SocialData & SocialActions;

/** What the handlers of the hub's events work with. */
export type SocialParts = {
  get(): SocialState;
  set(changes: Partial<SocialData>): void;
  readonly histories: MessageHistories<DirectMessage>;
  readonly pins: { changed(conversationId: string): Promise<void> };
  /** The user has the conversation before their eyes. */
  isSeen(conversationId: string): boolean;
  countUnread(conversationId: string): void;
  /** A message has arrived before the user's eyes. */
  readAlong(conversationId: string, messageId: number): Promise<void>;
  reloadConversations(): Promise<void>;
  showBackground(conversationId: string, backgroundUrl: string | null): void;
};
