import { type ComponentType, createContext, use, useSyncExternalStore } from 'react';
import type {
  Conversation,
  ConversationState,
  Message,
  ReadableConversation,
  RepliedMessage,
} from '#core/messages/conversation.ts';
import type { ComposerProps } from './composerProps.ts';
import type { MessageAction, ReaderPermissions } from './message/messageActions.ts';
import type { People } from './people.ts';

/** Renders a special message or attachment, such as a call or an invite. */
export type MessageCard = ComponentType<{ readonly message: Message }>;

/** What differs on screen between channels and direct conversations. */
export type ConversationAppearance = {
  /** Such as `#general`. */
  readonly name: string;
  /** The name in dialog titles. */
  readonly chatName: string;
  readonly placeholder: string;
  /** Shown above the very first message. */
  readonly historyStart: string;
  /** Shown if there are no messages yet. */
  readonly emptyText: string;
  /** Address of the picture behind the messages. */
  readonly backgroundUrl: string | null;
  /** Hides messages from people the reader has blocked. */
  readonly hidesBlocked: boolean;
  /** Shown beside a call. Its visible messages count as seen, even while the call covers the rest of the window. */
  readonly isSideChat: boolean;
  /** While the text of a message is being edited, its file and reactions stay visible. */
  readonly keepsFileInEdit: boolean;
  /** Shows the authors' badges after their names. */
  readonly hasBadges: boolean;
  /** People can be mentioned, and commands can be used. */
  readonly hasMentions: boolean;
  /** Hovering over a message's text shows when it was written. */
  readonly hasDateTips: boolean;
  /** Tooltips of reactions start with the emoji. */
  readonly hasEmojiInTips: boolean;
  /** Returns the names of the people who reacted, as the reader sees them. */
  getReactionNames(userIds: readonly string[], readerId: string, people: People): string;
  /** Returns the component for a system message, or null if it is shown like any other message. */
  getSystemMessage(systemType: string): MessageCard | null;
  readonly writing: ComposerOptions;
  readonly actions: MessageActionOptions;
  readonly files: AttachmentOptions;
};

type ComposerOptions = {
  /** The composer, or what replaces it. */
  readonly Composer: ComponentType<ComposerProps>;
  readonly attachLabel: string;
  readonly mediaLabel: string;
  /**
   * Files can be renamed, described and previewed before they are sent. If false, pictures can only be marked as spoilers.
   */
  readonly hasFileDetails: boolean;
  /** Rejects empty files too, not only those that are too large. */
  readonly isStrictAboutFiles: boolean;
  /** Shows the message being replied to above the attached files, not below them. */
  readonly isReplyAboveFiles: boolean;
  /** Returns the name of the person being replied to. */
  getRepliedName(message: RepliedMessage, people: People): string;
};

type MessageActionOptions = {
  /** Shows the first quick reactions in the action bar. */
  readonly hasQuickReactions: boolean;
  /** Right-clicking a message opens the menu too. */
  readonly opensOnRightClick: boolean;
  /** If part of a message is selected, only that part is copied. */
  readonly copiesSelection: boolean;
  /** Returns the entries of the menu, in order. */
  getMenuActions(message: Message, reader: ReaderPermissions): readonly MessageAction[];
  /** Entries with a separator above them. */
  readonly separated: readonly MessageAction[];
  /** Labels that differ from the default. */
  readonly labels: Partial<Record<MessageAction, string>>;
  readonly reportKind: 'message' | 'dm';
};

type AttachmentOptions = {
  /** Returns the label for a file that isn't a picture, video or sound. */
  getLabel(name: string, size: number | null): string;
  /** Returns whether files of this type can be hidden as spoilers. */
  canBeCovered(type: string): boolean;
  /** Returns the component for an attachment that isn't a file, such as an invite. */
  getCard(type: string): MessageCard | null;
};

type OpenConversation = { readonly conversation: Conversation; readonly appearance: ConversationAppearance };

/** The conversation and its appearance, for the views inside it. */
export const ConversationContext = createContext<OpenConversation | null>(null);

function useOpenConversation(): OpenConversation {
  const open = use(ConversationContext);
  if (!open) throw new Error('There is no conversation around this view.');
  return open;
}

export const useConversation = (): Conversation => useOpenConversation().conversation;
export const useConversationAppearance = (): ConversationAppearance => useOpenConversation().appearance;

/** Returns part of a conversation's state. `select` must return the same value until something changes. */
export const useStateOf = <Part>(
  { subscribe, state }: ReadableConversation,
  select: (state: ConversationState) => Part,
): Part => useSyncExternalStore(subscribe, () => select(state()));

/** Returns part of the state of the conversation in the context. */
export const useConversationState = <Part>(select: (state: ConversationState) => Part): Part =>
  useStateOf(useConversation(), select);
