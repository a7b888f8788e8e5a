import { create } from 'zustand';
import type { ScheduledMessage } from '#contract/people/account.ts';
import type { ChatRef, Message } from '#core/messages/conversation.ts';
import { cleanName } from '#rules/cleanName.ts';
import { attachmentKind, type PendingAttachment } from './tray.ts';

/** Whose message one answers. */
export type Answered = Pick<Message, 'id' | 'authorId' | 'authorDisplayName'>;

/**
 * Words that have left the field: on their way, or back from it. They go when they turn out to stand in the
 * conversation, wherever they are by then: see `arrivals.ts`.
 */
export type SentWords = {
  readonly text: string;
  readonly replyTo: Answered | null;
  /** The uploaded file of the same message. */
  readonly attachmentUrl: string | null;
  /** The newest message before them: if the server has these words, they stand below it. Null: it has not. */
  readonly after: number | null;
  /** When the server shall post them, if not at once: until then they stand in its list. */
  readonly sendAt: string | null;
  /** The scheduled message that they were. The server keeps it until they are sent, changed or given up. */
  readonly scheduledId?: string | undefined;
  /** Why they came back. */
  readonly error: string;
};

/** Words that the server certainly does not have. */
export const unsentWords = (text: string, replyTo: Answered | null = null, error = ''): SentWords => ({
  text,
  replyTo,
  attachmentUrl: null,
  after: null,
  sendAt: null,
  error,
});

/** A message whose text is being changed. */
export type Edit = {
  readonly messageId: number;
  readonly text: string;
  /** As the message was when the change began. */
  readonly original?: string | undefined;
  /** Begun since the conversation was opened. Any other may be out of sight, and takes no focus. */
  readonly isNew?: boolean;
};

/** Another text for a message that waits for its time. It stays when that comes, and the message is no longer there. */
export type Correction = Pick<ScheduledMessage, 'id' | 'content' | 'sendAt'> & { readonly text: string };

/** What is half written in a conversation, and what could not be sent there. */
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
  /** The words on their way. */
  readonly inFlight: readonly SentWords[];
  /** The server has them, and they are not in sight yet. The same said twice is two messages. */
  readonly confirmed: readonly SentWords[];
  /** The returned words that `text` begins with, as long as nobody has changed them. */
  readonly inField: readonly SentWords[];
  /** The returned words that wait for an empty field. */
  readonly waiting: readonly SentWords[];
  /** The messages in which others of these words were recognised. */
  readonly recognised: readonly number[];
  /** The scheduled messages that came back here. Their words must not come twice, should the server not hear of it. */
  readonly unscheduled: readonly string[];
  readonly edit: Edit | null;
  readonly corrections: readonly Correction[];
};

export const NO_DRAFT: Draft = {
  text: '',
  replyTo: null,
  files: [],
  chat: null,
  uploads: 0,
  error: '',
  inFlight: [],
  confirmed: [],
  inField: [],
  waiting: [],
  recognised: [],
  unscheduled: [],
  edit: null,
  corrections: [],
};

export const joined = (words: readonly SentWords[]) =>
  words
    .map(({ text }) => text)
    .filter(Boolean)
    .join('\n');

/** All that is written there and not sent, one line below the other. */
export const writtenIn = ({ text, waiting }: Draft): string =>
  [text, joined(waiting)].filter(Boolean).join('\n');

/**
 * Puts returned words into the field when it is empty or holds nothing but others that have come back, one line below
 * the other. Words that answer another message wait for their turn.
 */
export function takeBack(draft: Draft): Draft {
  const { text, replyTo, inField, waiting } = draft;
  const [first] = [...inField, ...waiting];
  const isOccupied = text !== joined(inField) || (inField.length === 0 && replyTo !== null);
  if (!first || waiting.length === 0 || isOccupied) return draft;
  const end = waiting.findIndex(words => words.replyTo?.id !== first.replyTo?.id);
  const taken = end < 0 ? waiting : waiting.slice(0, end);
  const now = [...inField, ...taken];
  return {
    ...draft,
    text: joined(now),
    replyTo: first.replyTo,
    error: taken.at(-1)?.error || draft.error,
    inField: now,
    waiting: waiting.slice(taken.length),
  };
}

/** Words that could not be sent come back to where they were written. */
export const returnWords = (conversationId: string, returned: SentWords): void =>
  changeDraft(conversationId, draft => takeBack({ ...draft, waiting: [...draft.waiting, returned] }));

/**
 * The one home of what is half written, by conversation. It stays when one looks elsewhere, and an upload goes on. Files
 * last as long as the page, words longer: see `keepDrafts`.
 */
export const useDrafts = create<Readonly<Record<string, Draft>>>()(() => ({}));

export const draftIn = (conversationId: string): Draft => useDrafts.getState()[conversationId] ?? NO_DRAFT;

export function changeDraft(conversationId: string, change: (draft: Draft) => Draft): void {
  useDrafts.setState({ [conversationId]: change(draftIn(conversationId)) });
}

/** What was written behind the returned words in the field. */
export const writtenOn = ({ text, inField }: Draft): string => text.slice(joined(inField).length);

/** The person has changed the text. Whoever writes on has read why it came back. */
export const writeDraft = (conversationId: string, text: string): void =>
  changeDraft(conversationId, draft => {
    const inField = text.startsWith(joined(draft.inField)) ? draft.inField : [];
    return takeBack({ ...draft, text, inField, error: draft.files.length > 0 ? draft.error : '' });
  });

/** Somebody may write there now. A thread has a draft of its own. */
export function openDraft({ kind, id }: ChatRef, draftId = id): void {
  if (!draftIn(draftId).chat) changeDraft(draftId, draft => ({ ...draft, chat: { kind, id } }));
}

/** Gives up all that waits in a conversation and its threads. What is on its way can still come back. */
export function discardDrafts(chatId: string): void {
  for (const [draftId, { chat, uploads, unscheduled, files }] of Object.entries(useDrafts.getState())) {
    if (chat?.id !== chatId) continue;
    for (const { url } of files) URL.revokeObjectURL(url);
    changeDraft(draftId, () => ({ ...NO_DRAFT, chat, uploads, unscheduled }));
  }
}

/** Null for an answer to nobody. */
export const answerInDraft = (conversationId: string, replyTo: Answered | null): void =>
  changeDraft(conversationId, draft => takeBack({ ...draft, replyTo }));

/** Whoever had begun already goes on where they left off. */
export function beginEdit(conversationId: string, { id, content }: Pick<Message, 'id' | 'content'>): void {
  const { edit } = draftIn(conversationId);
  const isBegun = edit?.messageId === id && edit.text !== edit.original;
  const begun = isBegun ? edit : { messageId: id, text: content, original: content };
  editInDraft(conversationId, { ...begun, isNew: true });
}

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
