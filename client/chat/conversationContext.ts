import { type ComponentType, createContext, use, useSyncExternalStore } from 'react';
import type {
  Answered,
  Conversation,
  ConversationState,
  Message,
  ReadableConversation,
} from '#core/messages/conversation.ts';
import type { ComposerProps } from './composerProps.ts';
import type { MessageAction, Reader } from './message/messageActions.ts';
import type { People } from './people.ts';

/** Draws a message of its own kind. */
export type MessageCard = ComponentType<{ readonly message: Message }>;

/** How a channel differs from a direct conversation on the screen. */
export type ConversationLook = {
  /** What it is called: `#general`. */
  readonly name: string;
  /** The same in a dialog's title. */
  readonly chatName: string;
  /** In the empty text field. */
  readonly placeholder: string;
  /** Stands above the very first message. */
  readonly historyStart: string;
  /** Stands there while nobody has said anything. */
  readonly emptyText: string;
  /** The address of a picture behind the messages. */
  readonly backgroundUrl: string | null;
  /** Messages of people whom the reader has blocked are covered. */
  readonly hidesBlocked: boolean;
  /** Lies beside a call: what is seen there counts as read, whatever else the window shows. */
  readonly isSideChat: boolean;
  /** While its text is being changed, a message keeps its file and its reactions. */
  readonly keepsFileInEdit: boolean;
  /** Names are followed by what their owners wear behind them. */
  readonly hasBadges: boolean;
  /** People can be mentioned and commands given. */
  readonly hasMentions: boolean;
  /** Resting the mouse on a message's words tells when it was written. */
  readonly hasDateTips: boolean;
  /** The emoji stands before the names of those who reacted. */
  readonly hasEmojiInTips: boolean;
  /** Who reacted, as the reader is told. */
  reactionNames(userIds: readonly string[], readerId: string, people: People): string;
  /** Draws a notice that nobody wrote. Null for what is shown like any message. */
  systemMessageFor(systemType: string): MessageCard | null;
  readonly writing: WritingLook;
  readonly actions: ActionsLook;
  readonly files: FilesLook;
};

/** Where one writes. */
type WritingLook = {
  /** A composer, or what stands in its place. */
  readonly Composer: ComponentType<ComposerProps>;
  readonly attachLabel: string;
  readonly mediaLabel: string;
  /** Files get a name, a description and a preview. Otherwise pictures can only be covered. */
  readonly hasFileDetails: boolean;
  /** Files that are empty are refused too, not only those that are too large. */
  readonly isStrictAboutFiles: boolean;
  /** Whom one answers stands above the files that wait, not below them. */
  readonly isReplyAboveFiles: boolean;
  /** Whom an answer is for. */
  nameInReply(message: Answered, people: People): string;
};

/** What can be done with a message. */
type ActionsLook = {
  /** The first reactions stand beside the message themselves. */
  readonly hasQuickReactions: boolean;
  /** The secondary mouse button opens the menu too. */
  readonly opensOnRightClick: boolean;
  /** Of a message in which something is selected, only that is copied. */
  readonly copiesSelection: boolean;
  /** The entries of the menu, in their order. */
  inMenu(message: Message, reader: Reader): readonly MessageAction[];
  /** Those with a line above them. */
  readonly parted: readonly MessageAction[];
  /** Where they are called otherwise than usual. */
  readonly labels: Partial<Record<MessageAction, string>>;
  readonly reportKind: 'message' | 'dm';
};

/** What is attached to a message. */
type FilesLook = {
  /** For what is no picture, film or sound. */
  label(name: string, size: number | null): string;
  /** Whether one kind can be hidden until it is pressed. */
  canBeCovered(type: string): boolean;
  /** Draws an attachment that is no file. */
  cardFor(type: string): MessageCard | null;
};

type OpenConversation = { readonly conversation: Conversation; readonly look: ConversationLook };

/** The conversation that the views below belong to. */
export const ConversationContext = createContext<OpenConversation | null>(null);

function useOpenConversation(): OpenConversation {
  const open = use(ConversationContext);
  if (!open) throw new Error('There is no conversation around this view.');
  return open;
}

export const useConversation = (): Conversation => useOpenConversation().conversation;
export const useLook = (): ConversationLook => useOpenConversation().look;

/** A part of a conversation's state. `select` must give the same value as long as nothing has changed. */
export const useStateOf = <Part>(
  { subscribe, state }: ReadableConversation,
  select: (state: ConversationState) => Part,
): Part => useSyncExternalStore(subscribe, () => select(state()));

/** The same of the conversation around the view. */
export const useConversationState = <Part>(select: (state: ConversationState) => Part): Part =>
  useStateOf(useConversation(), select);
