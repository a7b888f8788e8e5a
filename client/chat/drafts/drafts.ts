import { create } from 'zustand';
import type { OutgoingAttachment } from '#contract/chat/messages.ts';
import type { ScheduledMessage } from '#contract/people/account.ts';
import type { ChatRef, RepliedMessage } from '#core/messages/conversation.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import type { FailureKind } from '#core/requests/failure.ts';
import type { PendingAttachment } from './tray.ts';

/**
 * State of a message that has left the field. A message is removed once it is in the conversation's list.
 *
 *     inTray ──► waiting ──► sending ──► posted  ──► removed
 *                   ▲           └──────► unknown ──► removed or unsent
 *                   └── unsent or refused, when it is sent again
 *
 * - `inTray`: "Send" was pressed. Its file is still in the tray and shows its upload progress.
 * - `waiting`: for earlier messages, or for a file that is uploaded outside the tray, such as a recording.
 * - `sending`: the server was asked to post it.
 * - `posted`: the server has confirmed it, but the list doesn't show it yet.
 * - `unknown`: the response was lost, so it may have been posted.
 * - `unsent`: it was never posted, and is sent again with the next message.
 * - `refused`: it was not posted, and is only sent again when the user presses "Send again".
 * - `deleting`: it was sent or discarded, and the server still has to delete the scheduled message it came from.
 *
 * A message can fail in any state before `posted`. If the field is free, it returns there. Otherwise it stays in the outbox as
 * `unsent` or `refused`: see `afterFailure`.
 */
export type OutboxState = 'inTray' | 'waiting' | 'sending' | 'posted' | FailureKind | 'deleting';

/** A message that has left the field: its text, its file, or both. */
export type OutboxMessage = {
  readonly id: string;
  readonly state: OutboxState;
  readonly text: string;
  readonly replyTo: RepliedMessage | null;
  /** The file chosen for this message. It belongs to the message from the moment "Send" is pressed. */
  readonly file?: PendingAttachment | undefined;
  /** The uploaded file, or a GIF. Null until the file is uploaded. */
  readonly attachment: OutgoingAttachment | null;
  /** Shared by all messages that were sent with one press of "Send": each file is a message of its own. */
  readonly batchId?: string | undefined;
  /** The newest message's id before this one was sent. Once posted, this message has a higher id. */
  readonly after: number;
  /** Newer messages that were already matched to another message with the same text. */
  readonly matchedIds: readonly number[];
  /** When the server should post the message. Null for immediately. */
  readonly sendAt: string | null;
  /**
   * Id of the failed scheduled message that this one replaces. The server keeps the old one until this
   * one is sent or discarded.
   */
  readonly scheduledId?: string | undefined;
  readonly error: string;
};

export type Edit = {
  readonly messageId: number;
  readonly text: string;
  /** The message's text when the edit was started. */
  readonly original?: string | undefined;
  /** The texts that were sent to the server. The message may already have one of them. */
  readonly sent?: readonly string[] | undefined;
  /** True while the user is editing: the edit's field takes the focus. False after Enter, and when the conversation is reopened. */
  readonly isActive?: boolean;
  /** Number of times the user has started or continued an edit here. Each time, its field takes the focus again. */
  readonly visit?: number;
  readonly isSaving?: boolean;
  readonly error?: string;
  /** True if the error is about the connection. */
  readonly isConnectionError?: boolean;
};

/** An unsaved new text for a scheduled message. It is kept even if that message is posted in the meantime. */
export type Correction = Pick<ScheduledMessage, 'id' | 'content' | 'sendAt'> & { readonly text: string };

type FormInDraft = {
  read(): string;
  discard(): void;
};

/** Everything the user has written in a conversation that isn't in its list yet. */
export type Draft = {
  readonly text: string;
  readonly replyTo: RepliedMessage | null;
  /** True if the user was typing the text in another field: this field takes the focus, so that they can continue. */
  readonly shouldTakeFocus?: boolean;
  /** The files in the tray, for the next message. */
  readonly files: readonly PendingAttachment[];
  /** The conversation that the draft belongs to. Null in 3D rooms, whose chat has its own connection. */
  readonly chat: ChatRef | null;
  readonly error: string;
  /** True if the error is about the connection. Such an error is replaced on reconnect. */
  readonly isConnectionError?: boolean;
  /** The messages that have left the field, in order. */
  readonly outbox: readonly OutboxMessage[];
  /** The edit that is open in the message list. */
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

export const hasFailed = ({ state }: Pick<OutboxMessage, 'state'>): boolean =>
  state === 'unsent' || state === 'refused';

/** True if the message may appear in the list at any moment. */
export const mayStillArrive = (message: Pick<OutboxMessage, 'state'>): boolean =>
  !hasFailed(message) && message.state !== 'deleting';

/** True until the message's file is uploaded, even if it isn't in the tray: a recording, or a file that is sent again. */
export const isUploading = (message: OutboxMessage): boolean =>
  message.file !== undefined && !message.attachment && !hasFailed(message);

export const getFilesInTray = ({ outbox }: Draft): readonly PendingAttachment[] =>
  outbox.flatMap(({ state, file }) => (state === 'inTray' && file ? file : []));

/** All files that other people can't see yet: failed ones first, then those being uploaded, then newly chosen ones. */
export const getUnsentFiles = (draft: Draft): readonly PendingAttachment[] => [
  ...draft.outbox.filter(hasFailed).flatMap(({ file = [] }) => file),
  ...getFilesInTray(draft),
  ...draft.files,
];

/** Unsent GIFs and stickers, and files that were uploaded before a reload: those no longer have a `file`. */
export const getUnsentMedia = ({ outbox }: Draft) =>
  outbox
    .filter(hasFailed)
    .flatMap(({ id, attachment, file }) =>
      attachment && !file ? { ...attachment, id, url: getMediaUrl(attachment.url) } : [],
    );

const joinLines = (texts: readonly unknown[]): string => texts.filter(Boolean).join('\n').trim();

/** Returns the unsent text in and above the field, line by line. */
export const getUnsentFieldText = ({ text, outbox, corrections }: Draft): string =>
  joinLines([
    ...outbox.filter(one => hasFailed(one) || one.state === 'inTray').map(one => one.text),
    text,
    ...corrections.map(one => one.text !== one.content && one.text),
  ]);

/** Returns everything that other people can't see yet, as one string. */
export const getUnsentText = (draft: Draft): string =>
  joinLines([
    getUnsentFieldText(draft),
    ...getUnsentMedia(draft).map(({ url }) => url),
    ...[draft.edit, ...draft.otherEdits].map(one => one?.text !== one?.original && one?.text),
    ...Object.values(draft.forms).map(form => form.read()),
  ]);

export const hasUnsent = (draft: Draft): boolean =>
  getUnsentFiles(draft).length > 0 || getUnsentText(draft) !== '';

/**
 * All drafts, by conversation. They stay, and uploads continue, while another conversation is open. Files last until the page
 * is closed, and text survives that: see `persistDrafts`.
 */
export const useDrafts = create<Readonly<Record<string, Draft>>>()(() => ({}));

export const getDraft = (draftId: string): Draft => useDrafts.getState()[draftId] ?? NO_DRAFT;

export function changeDraft(draftId: string, change: (draft: Draft) => Draft): void {
  useDrafts.setState({ [draftId]: change(getDraft(draftId)) });
}

/** Call this before the user can write in a conversation. A thread has a draft of its own. */
export function openDraft({ kind, id }: ChatRef, draftId = id): void {
  if (!getDraft(draftId).chat) changeDraft(draftId, draft => ({ ...draft, chat: { kind, id } }));
}

/** Returns a listener that calls `run` for each draft. */
export const forAllDrafts = (run: (draftId: string) => unknown) => (): void => {
  for (const draftId of Object.keys(useDrafts.getState())) run(draftId);
};

const IN_ROOM = 'room:';

/** The draft id for a 3D room's chat. `roomId` is the voice channel's id, or the owner's id for a den. */
export const getRoomDraftId = (roomId: string, isDen: boolean): string =>
  `${isDen ? 'den:' : IN_ROOM}${roomId}`;

/** The conversation that a draft was written in. For a 3D room, its voice channel. */
export const getChatId = (draftId: string, { chat }: Pick<Draft, 'chat'>): string | undefined =>
  chat?.id ?? (draftId.startsWith(IN_ROOM) ? draftId.slice(IN_ROOM.length) : undefined);

/** The drafts of a conversation, its threads and its 3D room, by id. */
export const getDraftsOfChat = (drafts: Readonly<Record<string, Draft>>, chatId: string) =>
  Object.entries(drafts).filter(entry => getChatId(...entry) === chatId);
