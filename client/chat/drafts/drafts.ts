import { create } from 'zustand';
import type { ScheduledMessage } from '#contract/people/account.ts';
import type { OutgoingAttachment } from '#contract/talk/messages.ts';
import type { ChatRef, Message } from '#core/messages/conversation.ts';
import { newId } from '#core/newId.ts';
import type { Fate } from '#core/requests/failure.ts';
import { forgetForm } from '#parts/forms/useEdit.ts';
import { cleanName } from '#rules/cleanName.ts';
import { attachmentKind, type PendingAttachment } from './tray.ts';

/** Whose message one answers. */
export type Answered = Pick<Message, 'id' | 'authorId' | 'authorDisplayName'>;

/**
 * Where words are that have left the field. They wait for their file or for words before them, are on their way, or posted
 * and not in sight yet. Or they have failed: nobody knows whether they were posted (`unknown`), they never left and go with
 * the next ones (`unsent`), or they were refused and go only when they are told to. The server still has to let go those that
 * are `gone`: they were planned there.
 */
export type Place = 'waiting' | 'sending' | 'posted' | Fate | 'gone';

/** Words that have left the field. */
export type Words = {
  readonly id: string;
  readonly place: Place;
  readonly text: string;
  readonly replyTo: Answered | null;
  /** What goes with them in the same message, and the chosen file that it was. */
  readonly attachment: OutgoingAttachment | null;
  readonly file?: PendingAttachment | undefined;
  /** The newest message before them: if they were posted, they stand below it. */
  readonly after: number;
  /** The messages below it in which others were recognised. */
  readonly notIn: readonly number[];
  /** When the server shall post them, if not at once: until then they stand in its list. */
  readonly sendAt: string | null;
  /** The planned message that they were. The server keeps it until they are sent or given up. */
  readonly scheduledId?: string | undefined;
  /** Why they were not posted. */
  readonly error: string;
};

/** A message whose text is being changed. */
export type Edit = {
  readonly messageId: number;
  readonly text: string;
  /** As the message was when the change began. */
  readonly original?: string | undefined;
  /** What has been sent for it: the message may say so by now. */
  readonly sent?: readonly string[] | undefined;
  /** Begun since the conversation was opened. Any other may be out of sight, and takes no focus. */
  readonly isNew?: boolean;
};

/** Another text for a message that waits for its time. It stays when that comes, and the message is no longer there. */
export type Correction = Pick<ScheduledMessage, 'id' | 'content' | 'sendAt'> & { readonly text: string };

/** What is half written in a conversation, and what has been written there and is not in sight yet. */
export type Draft = {
  readonly text: string;
  readonly replyTo: Answered | null;
  readonly files: readonly PendingAttachment[];
  /** The conversation in which all this is to be said. Null in 3D rooms, whose words go another way. */
  readonly chat: ChatRef | null;
  /** How many sendings with files are on their way. */
  readonly uploads: number;
  /** Why the text or the files are still here. */
  readonly error: string;
  /** The line was away: once it is back, another word stands there. */
  readonly isLineError?: boolean;
  /** Those that have left the field, in their order. */
  readonly words: readonly Words[];
  readonly edit: Edit | null;
  /** Half-made changes of other messages. */
  readonly otherEdits: readonly Edit[];
  readonly corrections: readonly Correction[];
  /** Gives what is written in the forms of the conversation, such as a new poll. */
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

/** All that is written there and cannot be read by the others, one line below the other. */
export const writtenIn = ({ text, words, edit, corrections, forms }: Draft): string =>
  [
    ...words.filter(hasFailed).map(one => one.text),
    text,
    edit?.text !== edit?.original && edit?.text,
    ...corrections.map(one => one.text !== one.content && one.text),
    ...Object.values(forms).map(read => read()),
  ]
    .filter(Boolean)
    .join('\n')
    .trim();

export const filesIn = ({ files, words }: Draft): readonly PendingAttachment[] => [
  ...words.filter(hasFailed).flatMap(({ file = [] }) => file),
  ...files,
];

/**
 * The one home of what is half written, by conversation. It stays when one looks elsewhere, and an upload goes on. Files
 * last as long as the page, words longer: see `keepDrafts`.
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

/** Somebody may write there now. A thread has a draft of its own. */
export function openDraft({ kind, id }: ChatRef, draftId = id): void {
  if (!draftIn(draftId).chat) changeDraft(draftId, draft => ({ ...draft, chat: { kind, id } }));
}

/** What is half written in a conversation and in its threads. */
export const draftsFor = (drafts: Readonly<Record<string, Draft>>, chatId: string): readonly Draft[] =>
  Object.values(drafts).filter(({ chat }) => chat?.id === chatId);

/** Gives all of it up. What is on its way can still come back. */
export function discardDrafts(chatId: string): void {
  for (const [draftId, { chat, uploads, words, files, forms }] of Object.entries(useDrafts.getState())) {
    if (chat?.id !== chatId) continue;
    for (const { url } of files) URL.revokeObjectURL(url);
    for (const key of Object.keys(forms)) forgetForm(key);
    changeDraft(draftId, () => ({ ...NO_DRAFT, chat, uploads, words }));
    for (const { id } of words.filter(hasFailed)) moveWords(draftId, id, null);
  }
}

/** Null for an answer to nobody. */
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

/** Gives their id, by which they can be moved. */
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

/** Whether nothing else waits that was written since, so that the words can stand where they stood before. */
const canGoBack = ({ text, replyTo, files, uploads, words }: Draft, one: Words) =>
  !text &&
  !replyTo &&
  // Files that were chosen since would take it for their comment.
  (files.length === 0 || uploads > 0 || one.file) &&
  words.findLast(other => !isDone(other)) === one &&
  !one.scheduledId &&
  (one.file || !one.attachment);

/**
 * The one way for words from place to place; null for those that are in sight or given up. Those that have failed go back
 * into the field, if nothing else has been written since. Otherwise they stay above it.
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

/** Takes what is written out of the field, onto its way. Gives its id. */
export function leaveField(draftId: string): string {
  const { text, replyTo } = draftIn(draftId);
  changeDraft(draftId, draft => ({ ...draft, text: '', replyTo: null, error: '' }));
  return addWords(draftId, { text: text.trim(), replyTo });
}

/** What was said of the line is no longer true once it is back. That the words have not left still is. */
export const forgetLine = (draftId: string): void =>
  changeDraft(draftId, draft => ({
    ...draft,
    error: draft.isLineError && draft.error ? 'Not sent.' : draft.error,
    words: draft.words.map(words => (words.place === 'unsent' ? { ...words, error: NOT_SENT } : words)),
  }));

/** Words that never left, and have no other place any more. */
export const returnWords = (draftId: string, written: Partial<Words>, error: string): void =>
  moveWords(draftId, addWords(draftId, written), 'refused', error);

export const editInDraft = (conversationId: string, edit: Edit | null): void =>
  changeDraft(conversationId, draft => ({ ...draft, edit }));

/** Null ends the change of that message. */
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

/** Another file takes the place of one that waits, such as a turned picture. What was said about it stays. */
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
