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
  /** For example `#general`. */
  readonly name: string;
  /** The name in dialog titles. */
  readonly chatName: string;
  readonly placeholder: string;
  /** Shown above the very first message. */
  readonly historyStart: string;
  /** Shown if there are no messages yet. */
  readonly emptyText: string;
  /** URL of the picture behind the messages. */
  readonly backgroundUrl: string | null;
  /** True if messages from people the reader has blocked are hidden. */
  readonly hidesBlocked: boolean;
  /**
   * True for the chat beside a call. Its visible messages count as seen, even while the call covers the rest of the window.
   */
  readonly isSideChat: boolean;
  /** True if a message's file and reactions stay visible while its text is being edited. */
  readonly keepsFileInEdit: boolean;
  /** True if the authors' badges are shown after their names. */
  readonly hasBadges: boolean;
  /** True if people can be mentioned and commands can be used. */
  readonly hasMentions: boolean;
  /** True if hovering over a message's text shows when it was written. */
  readonly hasDateTips: boolean;
  /** True if the tooltips of reactions start with the emoji. */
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
  /** The composer, which may also render a notice instead of the field. */
  readonly Composer: ComponentType<ComposerProps>;
  readonly attachLabel: string;
  readonly mediaLabel: string;
  /**
   * True if files can be renamed, described and previewed before they are sent. Otherwise, pictures can
   * only be marked as spoilers.
   */
  readonly hasFileDetails: boolean;
  /** True if empty files are rejected, not only those that are too large. */
  readonly isStrictAboutFiles: boolean;
  /** True if the message being replied to is shown above the attached files, not below them. */
  readonly isReplyAboveFiles: boolean;
  getRepliedName(message: RepliedMessage, people: People): string;
};

type MessageActionOptions = {
  /** True if the action bar of a message shows the first quick reactions. */
  readonly hasQuickReactions: boolean;
  /** True if right-clicking a message opens its menu. */
  readonly opensOnRightClick: boolean;
  /** True if copying a message copies only the selected part, if there is one. */
  readonly copiesSelection: boolean;
  getMenuActions(message: Message, reader: ReaderPermissions): readonly MessageAction[];
  /** Menu entries with a separator above them. */
  readonly separated: readonly MessageAction[];
  /** Menu labels that differ from the default. */
  readonly labels: Partial<Record<MessageAction, string>>;
  readonly reportKind: 'message' | 'dm';
};

type AttachmentOptions = {
  /** Returns the label for a file that isn't a picture, video or sound. */
  getLabel(name: string, size: number | null): string;
  /** True if files of this type can be hidden as spoilers. */
  canBeCovered(type: string): boolean;
  /** Returns the component for an attachment that isn't a file, such as an invite. */
  getCard(type: string): MessageCard | null;
};

type OpenConversation = { readonly conversation: Conversation; readonly appearance: ConversationAppearance };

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
