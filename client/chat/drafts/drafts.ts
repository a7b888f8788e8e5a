import { create } from 'zustand';
import type { OutgoingAttachment } from '#contract/chat/messages.ts';
import type { Conversation, RepliedMessage } from '#core/messages/conversation.ts';
import type { PendingAttachment } from './tray.ts';

/** A message that has left the field and isn't posted yet. */
export type OutboxMessage = {
  readonly id: string;
  readonly conversation: Conversation;
  readonly text: string;
  readonly replyTo: RepliedMessage | null;
  /** The tray shows it until the message is posted. */
  readonly file?: PendingAttachment | undefined;
  readonly gif?: OutgoingAttachment;
};

/** The message that the user is editing. */
export type Edit = {
  readonly messageId: number;
  readonly text: string;
  readonly error: string;
  /** True if the user has just started or continued the edit: its field takes the focus. */
  readonly shouldTakeFocus: boolean;
};

/** Everything the user has written in a conversation that isn't in its list yet. */
export type Draft = {
  readonly text: string;
  readonly replyTo: RepliedMessage | null;
  /** The files in the tray, for the next message. */
  readonly files: readonly PendingAttachment[];
  /** Why the last message could not be sent. */
  readonly error: string;
  /** The messages that are being sent, in order. */
  readonly outbox: readonly OutboxMessage[];
  readonly edit: Edit | null;
};

export const NO_DRAFT: Draft = {
  text: '',
  replyTo: null,
  files: [],
  error: '',
  outbox: [],
  edit: null,
};

/** All drafts, by conversation. A thread has a draft of its own. They stay while another conversation is open. */
export const useDrafts = create<Readonly<Record<string, Draft>>>()(() => ({}));

export const getDraft = (draftId: string): Draft => useDrafts.getState()[draftId] ?? NO_DRAFT;

export function changeDraft(draftId: string, change: (draft: Draft) => Draft): void {
  useDrafts.setState({ [draftId]: change(getDraft(draftId)) });
}

export const joinLines = (texts: readonly string[]): string => texts.filter(Boolean).join('\n');

/** Puts unsent messages before what the user has written since. */
export const joinUnsent = (unsent: readonly OutboxMessage[], draft: Draft): string =>
  joinLines([...unsent, draft].map(({ text }) => text));

export const getUploads = ({ outbox }: Draft): readonly PendingAttachment[] =>
  outbox.flatMap(({ file = [] }) => file);
