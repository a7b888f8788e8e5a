import { create } from 'zustand';
import type { OutgoingAttachment } from '#contract/chat/messages.ts';
import type { ScheduledMessage } from '#contract/people/account.ts';
import type { Answered, ChatRef } from '#core/messages/conversation.ts';
import { mediaUrl } from '#core/platform/origins.ts';
import type { Fate } from '#core/requests/failure.ts';
import type { PendingAttachment } from './tray.ts';

/**
 * Where a message is that has left the field:
 * - `uploading`: "Send" was pressed, and its file still stands in the tray, with its progress.
 * - `waiting`: for messages before it, or for a file that is uploaded outside the tray, such as a recording.
 * - `sending`: the server was asked to post it.
 * - `posted`: the server has confirmed it, and the list does not show it yet.
 * - `unknown`: the answer was lost, so it may be posted or not.
 * - `unsent`: it was never posted, and goes along with the next message.
 * - `refused`: it was not posted, and is sent again only by a press.
 * - `gone`: it was scheduled, and the server still has to delete it.
 */
export type OutgoingState = 'uploading' | 'waiting' | 'sending' | 'posted' | Fate | 'gone';

/** A message that has left the field: its text, its file, or both. */
export type Outgoing = {
  readonly id: string;
  readonly state: OutgoingState;
  readonly text: string;
  readonly replyTo: Answered | null;
  /** The file that was chosen for it. It belongs to the message from the press of "Send" on. */
  readonly file?: PendingAttachment | undefined;
  /** What the server has of that file, or a GIF. Null until the file is uploaded. */
  readonly attachment: OutgoingAttachment | null;
  /** Shared by all messages of one press of "Send": each file is a message of its own. */
  readonly press?: string | undefined;
  /** The newest message before it was sent: if it was posted, it has a higher id. */
  readonly after: number;
  /** Newer messages that belong to other texts with the same words. */
  readonly notIn: readonly number[];
  /** When the server is to post it, if not at once. */
  readonly sendAt: string | null;
  /** The scheduled message that it was before. The server keeps that until the text is sent or given up. */
  readonly scheduledId?: string | undefined;
  /** Why it was not posted. */
  readonly error: string;
};

/** A message whose text is being changed. */
export type Edit = {
  readonly messageId: number;
  readonly text: string;
  /** As the message was when the change began. */
  readonly original?: string | undefined;
  /** The versions that were sent: the message may have one of them by now. */
  readonly sent?: readonly string[] | undefined;
  /** Somebody is at it: its field takes the focus. Not after Enter, nor when the conversation is opened again. */
  readonly isActive?: boolean;
  /** Counts how often one has come to it: also from the composer, its field takes the focus again. */
  readonly visit?: number;
  /** Its text is on its way to the server. */
  readonly isSaving?: boolean;
  /** Why it was not saved. */
  readonly error?: string;
  /** As in a `Draft`. */
  readonly isConnectionError?: boolean;
};

/** A new text for a scheduled message. It is kept when that message is posted meanwhile. */
export type Correction = Pick<ScheduledMessage, 'id' | 'content' | 'sendAt'> & { readonly text: string };

/** A form with unsaved text. */
type FormInDraft = {
  read(): string;
  forget(): void;
};

/** All unsent text of a conversation, and what was sent and is not in its list yet. */
export type Draft = {
  readonly text: string;
  readonly replyTo: Answered | null;
  /** Somebody comes with text from elsewhere, and goes on writing here. */
  readonly shouldTakeFocus?: boolean;
  /** What was chosen and goes with the next press of "Send". */
  readonly files: readonly PendingAttachment[];
  /** The conversation it belongs to. Null in 3D rooms, whose chat has its own connection. */
  readonly chat: ChatRef | null;
  /** Why the text or the files could not be sent. */
  readonly error: string;
  /** The error is about the lost connection, and is replaced at its return. */
  readonly isConnectionError?: boolean;
  /** The messages that have left the field, in their order. */
  readonly outbox: readonly Outgoing[];
  readonly edit: Edit | null;
  /** Unsaved edits of other messages. */
  readonly otherEdits: readonly Edit[];
  readonly corrections: readonly Correction[];
  /** The conversation's forms, such as a new poll. */
  readonly forms: Readonly<Record<string, FormInDraft>>;
};

export const NO_DRAFT: Draft = {
  text: '',
  replyTo: null,
  files: [],
  chat: null,
  error: '',
  outbox: [],
  edit: null,
  otherEdits: [],
  corrections: [],
  forms: {},
};

export const hasFailed = ({ state }: Pick<Outgoing, 'state'>): boolean =>
  state === 'unsent' || state === 'refused';

/** It may come into sight at any moment. */
export const mayStillArrive = (message: Pick<Outgoing, 'state'>): boolean =>
  !hasFailed(message) && message.state !== 'gone';

const lines = (texts: readonly unknown[]): string => texts.filter(Boolean).join('\n').trim();

/** The unsent text that only the field shows, line by line. What is written beside a file stays with it: see `getUnsentFiles`. */
export const getUnsentFieldText = ({ text, outbox, corrections }: Draft): string =>
  lines([
    ...outbox.filter(one => hasFailed(one) || one.state === 'uploading').map(one => one.text),
    text,
    ...corrections.map(one => one.text !== one.content && one.text),
  ]);

/** Unsent GIFs and stickers, and after a reload what was uploaded: no file of this page stands for them. */
export const getUnsentMedia = ({ outbox }: Draft) =>
  outbox
    .filter(hasFailed)
    .flatMap(({ id, attachment, file }) =>
      attachment && !file ? { ...attachment, id, url: mediaUrl(attachment.url) } : [],
    );

/** All that the others cannot see yet, as text. */
export const getUnsentText = (draft: Draft): string =>
  lines([
    getUnsentFieldText(draft),
    ...getUnsentMedia(draft).map(({ url }) => url),
    ...[draft.edit, ...draft.otherEdits].map(one => one?.text !== one?.original && one?.text),
    ...Object.values(draft.forms).map(form => form.read()),
  ]);

/** Whether its file is not uploaded yet. True outside the tray, too: for a recording, and for a file that is sent again. */
export const isUploading = (message: Outgoing): boolean =>
  message.file !== undefined && !message.attachment && !hasFailed(message);

/** The files that are on their way and still stand in the tray, before those that were chosen since. */
export const getFilesInTray = ({ outbox }: Draft): readonly PendingAttachment[] =>
  outbox.flatMap(({ state, file }) => (state === 'uploading' && file ? file : []));

/** The files above the field, whether they wait, upload or have failed. */
export const getUnsentFiles = (draft: Draft): readonly PendingAttachment[] => [
  ...draft.outbox.filter(hasFailed).flatMap(({ file = [] }) => file),
  ...getFilesInTray(draft),
  ...draft.files,
];

/** Whether it holds anything that the others cannot see yet. */
export const hasUnsent = (draft: Draft): boolean =>
  getUnsentFiles(draft).length > 0 || getUnsentText(draft) !== '';

/**
 * All drafts, by conversation. They stay, and uploads go on, while another conversation is open. Files last as long as the
 * page, texts longer: see `keepDrafts`.
 */
export const useDrafts = create<Readonly<Record<string, Draft>>>()(() => ({}));

export const getDraft = (draftId: string): Draft => useDrafts.getState()[draftId] ?? NO_DRAFT;

export function changeDraft(draftId: string, change: (draft: Draft) => Draft): void {
  useDrafts.setState({ [draftId]: change(getDraft(draftId)) });
}

/** To be called before somebody can write there. A thread has a draft of its own. */
export function openDraft({ kind, id }: ChatRef, draftId = id): void {
  if (!getDraft(draftId).chat) changeDraft(draftId, draft => ({ ...draft, chat: { kind, id } }));
}

/** A listener that does something for every draft. */
export const forAllDrafts = (run: (draftId: string) => unknown) => (): void => {
  for (const draftId of Object.keys(useDrafts.getState())) run(draftId);
};

const IN_ROOM = 'room:';

/** The draft of a 3D room's chat: that of a voice channel, or of a den, which goes by its owner. */
export const getRoomDraftId = (roomId: string, isDen: boolean): string =>
  `${isDen ? 'den:' : IN_ROOM}${roomId}`;

/** The conversation that a draft was written in. For a 3D room, that is its voice channel. */
export const getChatId = (draftId: string, { chat }: Pick<Draft, 'chat'>): string | undefined =>
  chat?.id ?? (draftId.startsWith(IN_ROOM) ? draftId.slice(IN_ROOM.length) : undefined);

/** The drafts of a conversation, of its threads and of its 3D room, by id. */
export const getDraftsOfChat = (drafts: Readonly<Record<string, Draft>>, chatId: string) =>
  Object.entries(drafts).filter(entry => getChatId(...entry) === chatId);
