import type { DirectMessage } from '#contract/chat/direct.ts';
import type { Chats, ChatsActions, ChatsData } from './chats.ts';
import type { UnreadByChat } from './unread/unreadCounts.ts';

export type SocialData = ChatsData<DirectMessage> & {
  /** The conversation that is open, also while the user looks elsewhere. */
  readonly activeId: string | null;
};

type SocialActions = ChatsActions<DirectMessage> & {
  /** Hears the hub. Gives the function that ends it. */
  start(): () => void;
  selectConvo(conversationId: string | null): Promise<void>;

  /** Takes over the server's unread counts, asked for at `askedAt`. Gives false when they must be asked for again. */
  setUnread(counts: UnreadByChat, askedAt: number): boolean;
  /** The user has the conversation before their eyes: what is on screen there is read, unless they have marked it unread. */
  markConvoSeen(conversationId: string): Promise<void>;
  /** The user has opened something else: what they have marked unread is read when they come back to it. */
  leaveMarked(): void;
  /** The message and all after it count as unread again. */
  markUnread(conversationId: string, messageId: number): Promise<void>;
};

export type SocialState = SocialData & SocialActions;

/** What the handlers of the hub's events work with. */
export type SocialParts = Chats<DirectMessage> & {
  get(): SocialState;
  /** The user has the conversation before their eyes. */
  isSeen(conversationId: string): boolean;
};
