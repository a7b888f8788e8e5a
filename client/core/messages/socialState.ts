import type { DirectMessage } from '#contract/chat/direct.ts';
import type { Chats, ChatsActions, ChatsData } from './chats.ts';
import type { UnreadByChat } from './unread/unreadCounts.ts';

export type SocialData = ChatsData<DirectMessage> & {
  /** The open conversation, even while the user looks elsewhere. */
  readonly activeId: string | null;
};

type SocialActions = ChatsActions<DirectMessage> & {
  /** Subscribes to the hub's events. Returns a function that unsubscribes. */
  start(): () => void;
  selectConvo(conversationId: string | null): Promise<void>;

  /**
   * Applies the server's unread counts, which were requested at `requestedAt`. Returns false if they
   * have to be requested again.
   */
  setUnread(counts: UnreadByChat, requestedAt: number): boolean;
  /** Call this when the user is looking at the conversation. Marks it as read, unless the user has marked it as unread. */
  markConvoSeen(conversationId: string): Promise<void>;
  /**
   * Call this when the user opens something else. From then on, returning to a conversation marks it as read, even if the
   * user had marked it as unread.
   */
  releaseMarkedUnread(): void;
  /** Counts the message and all later ones as unread again. */
  markUnread(conversationId: string, messageId: number): Promise<void>;
  /**
   * Call this when the user joins a voice channel. Marks a conversation as read if all its unread messages are invites to
   * that channel. Others stay unread, because the server can't mark a message as read without those before it.
   */
  markInvitesRead(channelId: string): void;
};

export type SocialState = SocialData & SocialActions;

/** Passed to the handlers of hub events. */
export type SocialParts = Chats<DirectMessage> & {
  get(): SocialState;
  /** True if the user is looking at the conversation. */
  isSeen(conversationId: string): boolean;
};
