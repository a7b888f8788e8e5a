import { create } from 'zustand';
import type { OutgoingAttachment } from '#contract/chat/messages.ts';
import type { ScheduledMessage } from '#contract/people/account.ts';
import type { ChatRef, Message } from '#core/messages/conversation.ts';
import { newId } from '#core/records/newId.ts';
import type { Fate } from '#core/requests/failure.ts';
import { forgetForm } from '#parts/forms/useEdit.ts';
import { cleanName } from '#rules/text/cleanName.ts';
import { attachmentKind, type PendingAttachment } from './tray.ts';

/** The message that is replied to. */
export type Answered = Pick<Message, 'id' | 'authorId' | 'authorDisplayName'>;

/**
 * The state of a text that has left the field. It waits for its file or for texts before it, is on its way, or is posted
 * and not shown in the list yet. Or it has failed: the answer was lost (`unknown`), it was never sent and goes along with
 * the next one (`unsent`), or it was refused and is sent again only by a press. One that is `gone` was scheduled, and the
 * server still has to delete it.
 */
export type Place = 'waiting' | 'sending' | 'posted' | Fate | 'gone';

/** A text that has left the field. */
export type Words = {
  readonly id: string;
  readonly place: Place;
  readonly text: string;
  readonly replyTo: Answered | null;
  /** Its attachment, and the chosen file that this was made of. */
  readonly attachment: OutgoingAttachment | null;
  readonly file?: PendingAttachment | undefined;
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
  /** Begun since the conversation was opened: only then its field takes the focus. */
  readonly isNew?: boolean;
};

/** A new text for a scheduled message. It is kept when that message is posted meanwhile. */
export type Correction = Pick<ScheduledMessage, 'id' | 'content' | 'sendAt'> & { readonly text: string };

/** All unsent text of a conversation, and what was sent and is not in its list yet. */
export type Draft = {
  readonly text: string;
  readonly replyTo: Answered | null;
  readonly files: readonly PendingAttachment[];
  /** The conversation it belongs to. Null in 3D rooms, whose chat has its own connection. */
  readonly chat: ChatRef | null;
  /** How many messages with files are being sent. */
  readonly uploads: number;
  /** Why the text or the files could not be sent. */
  readonly error: string;
  /** The error is about the lost connection, and is replaced at its return. */
  readonly isLineError?: boolean;
  /** The texts that have left the field, in their order. */
  readonly words: readonly Words[];
  readonly edit: Edit | null;
  /** Unsaved edits of other messages. */
  readonly otherEdits: readonly Edit[];
  readonly corrections: readonly Correction[];
  /** Read the unsaved text of the conversation's forms, such as a new poll. */
  readonly forms: Readonly<Record<string, () => string>>;
};

export const NO_DRAFT: Draft = {
  text: '',
  replyTo: null,
  files: [],
  chat: null,
  uploads: 0,
  error: '',
  words: [],
  edit: null,
  otherEdits: [],
  corrections: [],
  forms: {},
};

export const NOT_SENT = 'Could not send the message. Please try again.';

export const hasFailed = ({ place }: Pick<Words, 'place'>): boolean =>
  place === 'unsent' || place === 'refused';

const lines = (texts: readonly unknown[]): string => texts.filter(Boolean).join('\n').trim();

/** The unsent text that only the field shows, line by line. */
export const writtenInField = ({ text, words, corrections }: Draft): string =>
  lines([
    ...words.filter(hasFailed).map(one => one.text),
    text,
    ...corrections.map(one => one.text !== one.content && one.text),
  ]);

/** All text that the others cannot read yet. */
export const writtenIn = (draft: Draft): string =>
  lines([
    writtenInField(draft),
    ...[draft.edit, ...draft.otherEdits].map(one => one?.text !== one?.original && one?.text),
    ...Object.values(draft.forms).map(read => read()),
  ]);

export const filesIn = ({ files, words }: Draft): readonly PendingAttachment[] => [
  ...words.filter(hasFailed).flatMap(({ file = [] }) => file),
  ...files,
];

/**
 * All drafts, by conversation. They stay, and uploads go on, while another conversation is open. Files last as long as the
 * page, texts longer: see `keepDrafts`.
 */
export const useDrafts = create<Readonly<Record<string, Draft>>>()(() => ({}));

export const draftIn = (conversationId: string): Draft => useDrafts.getState()[conversationId] ?? NO_DRAFT;

export function changeDraft(conversationId: string, change: (draft: Draft) => Draft): void {
  useDrafts.setState({ [conversationId]: change(draftIn(conversationId)) });
}

/** The person has changed the text. From then on, the reason why it came back is no longer shown. */
export const writeDraft = (conversationId: string, text: string): void =>
  changeDraft(conversationId, draft => ({
    ...draft,
    text,
    error: draft.files.length > 0 ? draft.error : '',
  }));

/** To be called before somebody can write there. A thread has a draft of its own. */
export function openDraft({ kind, id }: ChatRef, draftId = id): void {
  if (!draftIn(draftId).chat) changeDraft(draftId, draft => ({ ...draft, chat: { kind, id } }));
}

/** A listener that does something for every draft. */
export const forAllDrafts = (run: (draftId: string) => unknown) => (): void => {
  for (const draftId of Object.keys(useDrafts.getState())) run(draftId);
};

/** The drafts of a conversation and of its threads. */
export const draftsFor = (drafts: Readonly<Record<string, Draft>>, chatId: string): readonly Draft[] =>
  Object.values(drafts).filter(({ chat }) => chat?.id === chatId);

/** Deletes what is unsent in their fields. What is being sent can still come back, if that fails. */
export function emptyField(chatId: string): void {
  for (const [draftId, { chat, words, files }] of Object.entries(useDrafts.getState())) {
    if (chat?.id !== chatId) continue;
    for (const { url } of files) URL.revokeObjectURL(url);
    const { text, replyTo, error, corrections } = NO_DRAFT;
    changeDraft(draftId, draft => ({ ...draft, text, replyTo, error, corrections, files: [] }));
    for (const { id } of words.filter(hasFailed)) moveWords(draftId, id, null);
  }
}

/** The same with edits and forms. */
export function discardDrafts(chatId: string): void {
  emptyField(chatId);
  for (const [draftId, { chat, forms }] of Object.entries(useDrafts.getState())) {
    if (chat?.id !== chatId) continue;
    for (const key of Object.keys(forms)) forgetForm(key);
    changeDraft(draftId, ({ uploads, words }) => ({ ...NO_DRAFT, chat, uploads, words }));
  }
}

/** Null for no reply. */
export const answerInDraft = (conversationId: string, replyTo: Answered | null): void =>
  changeDraft(conversationId, draft => ({ ...draft, replyTo }));

export const NO_WORDS: Omit<Words, 'id'> = {
  place: 'waiting',
  text: '',
  replyTo: null,
  attachment: null,
  after: 0,
  notIn: [],
  sendAt: null,
  error: '',
};

/** Gives the text's id, for `moveWords`. */
export function addWords(draftId: string, written: Partial<Omit<Words, 'id'>>): string {
  const id = newId();
  changeDraft(draftId, draft => ({ ...draft, words: [...draft.words, { ...NO_WORDS, ...written, id }] }));
  return id;
}

export const changeWords = (draftId: string, id: string, change: Partial<Words>): void =>
  changeDraft(draftId, draft => ({
    ...draft,
    words: draft.words.map(words => (words.id === id ? { ...words, ...change } : words)),
  }));

export const wordsIn = (draftId: string, id: string): Words | undefined =>
  draftIn(draftId).words.find(words => words.id === id);

const isDone = ({ place }: Words) => place === 'posted' || place === 'gone';

/** Whether a failed text can go back into the field: only if nothing newer is there or waits. */
const canGoBack = ({ text, replyTo, files, uploads, words }: Draft, one: Words) =>
  !text &&
  !replyTo &&
  // Files that were chosen since would take it for their comment.
  (files.length === 0 || uploads > 0 || one.file) &&
  words.findLast(other => !isDone(other)) === one &&
  !one.scheduledId &&
  (one.file || !one.attachment);

/**
 * Changes the state of a text; null removes it, once it is in the list or given up. A failed one goes back into the field,
 * if nothing else has been written since. Otherwise it stays above the field.
 */
export function moveWords(draftId: string, id: string, place: Place | null, error = ''): void {
  const draft = draftIn(draftId);
  const words = wordsIn(draftId, id);
  if (!words) return;
  const { text, replyTo, attachment, file } = words;
  const others = draft.words.filter(one => one !== words);
  const isBack = place !== null && hasFailed({ place });
  if (isBack && canGoBack(draft, words)) {
    const files = file ? [file, ...draft.files] : draft.files;
    const isLineError = place === 'unsent';
    changeDraft(draftId, () => ({ ...draft, words: others, text, replyTo, files, error, isLineError }));
  } else if (place && (text || attachment || !isBack)) {
    changeWords(draftId, id, { place, error });
  } else if (words.scheduledId && words.place !== 'gone') {
    changeWords(draftId, id, { place: 'gone' });
  } else {
    if (file) URL.revokeObjectURL(file.url);
    changeDraft(draftId, () => ({ ...draft, words: others }));
  }
}

/** Empties the field, and adds its text to those that are to be sent. Gives its id. */
export function leaveField(draftId: string): string {
  const { text, replyTo } = draftIn(draftId);
  changeDraft(draftId, draft => ({ ...draft, text: '', replyTo: null, error: '' }));
  return addWords(draftId, { text: text.trim(), replyTo });
}

/** At the return of the connection: removes the errors about it. Unsent texts stay unsent. */
export const forgetLine = (draftId: string): void =>
  changeDraft(draftId, draft => ({
    ...draft,
    error: draft.isLineError && draft.error ? 'Not sent.' : draft.error,
    words: draft.words.map(words => (words.place === 'unsent' ? { ...words, error: NOT_SENT } : words)),
  }));

/** Puts a text back that was never sent, such as that of a cancelled scheduled message. */
export const returnWords = (draftId: string, written: Partial<Words>, error: string): void =>
  moveWords(draftId, addWords(draftId, written), 'refused', error);

export const editInDraft = (conversationId: string, edit: Edit | null): void =>
  changeDraft(conversationId, draft => ({ ...draft, edit }));

/** Null ends the edit of that scheduled message. */
export const correctInDraft = (
  conversationId: string,
  messageId: string,
  correction: Correction | null,
): void =>
  changeDraft(conversationId, draft => {
    const others = draft.corrections.filter(({ id }) => id !== messageId);
    return { ...draft, corrections: correction ? [...others, correction] : others };
  });

/** `details`: what is known of the file already, such as its name. */
export function pendingFile(file: File, details: Partial<PendingAttachment> = {}): PendingAttachment {
  const url = URL.createObjectURL(file);
  return {
    id: url,
    file,
    url,
    kind: attachmentKind(file.type),
    name: cleanName(file.name),
    description: '',
    spoiler: false,
    progress: 0,
    ...details,
  };
}

export function addToDraft(conversationId: string, ...added: readonly PendingAttachment[]): void {
  changeDraft(conversationId, draft => ({ ...draft, files: [...draft.files, ...added] }));
}

export const fileInDraft = (conversationId: string, fileId: string): PendingAttachment | undefined =>
  draftIn(conversationId).files.find(({ id }) => id === fileId);

/** Another file takes the place of one that waits, such as a turned picture. Its description stays. */
export function replaceInDraft(conversationId: string, fileId: string, file: File): void {
  const before = fileInDraft(conversationId, fileId);
  if (!before) return;
  URL.revokeObjectURL(before.url);
  const { url, kind, progress } = pendingFile(file);
  changeFile(conversationId, fileId, { file, url, kind, progress, upload: undefined });
}

export function removeFromDraft(conversationId: string, fileId: string): void {
  URL.revokeObjectURL(fileInDraft(conversationId, fileId)?.url ?? '');
  changeDraft(conversationId, draft => {
    const files = draft.files.filter(({ id }) => id !== fileId);
    return { ...draft, files, error: files.length > 0 || draft.text ? draft.error : '' };
  });
}

export const changeFile = (
  conversationId: string,
  fileId: string,
  change: Partial<PendingAttachment>,
): void =>
  changeDraft(conversationId, draft => ({
    ...draft,
    files: draft.files.map(file => (file.id === fileId ? { ...file, ...change } : file)),
  }));
