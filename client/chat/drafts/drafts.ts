import { create } from 'zustand';
import type { Message } from '#core/messages/conversation.ts';
import { attachmentKind, type PendingAttachment } from './tray.ts';

/** Words that the server did not take, and why. */
export type ReturnedWords = {
  readonly text: string;
  readonly replyTo: Message | null;
  readonly error: string;
};

/** A message whose text is being changed. */
export type Edit = {
  readonly messageId: number;
  readonly text: string;
};

/** What is half written in a conversation, and what could not be sent there. */
type Draft = {
  readonly text: string;
  readonly replyTo: Message | null;
  readonly files: readonly PendingAttachment[];
  /** The files are on their way. */
  readonly isSending: boolean;
  /** Why the text or the files are still here. */
  readonly error: string;
  /** The returned words that `text` consists of, as long as nobody has changed it. */
  readonly inField: readonly ReturnedWords[];
  /** The returned words that wait for an empty field. */
  readonly waiting: readonly ReturnedWords[];
  readonly edit: Edit | null;
};

export const NO_DRAFT: Draft = {
  text: '',
  replyTo: null,
  files: [],
  isSending: false,
  error: '',
  inField: [],
  waiting: [],
  edit: null,
};

export const joined = (words: readonly ReturnedWords[]) =>
  words
    .map(({ text }) => text)
    .filter(Boolean)
    .join('\n');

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
export const returnWords = (conversationId: string, returned: ReturnedWords): void =>
  changeDraft(conversationId, draft => takeBack({ ...draft, waiting: [...draft.waiting, returned] }));

/** Takes words out that turned out to have been sent. */
export function withoutWords(draft: Draft, sent: ReturnedWords): Draft {
  const others = (words: readonly ReturnedWords[]) => words.filter(one => one !== sent);
  const waiting = others(draft.waiting);
  if (!draft.inField.includes(sent)) return { ...draft, waiting };
  const inField = others(draft.inField);
  const replyTo = inField.length > 0 ? draft.replyTo : null;
  return takeBack({ ...draft, text: joined(inField), replyTo, error: '', inField, waiting });
}

/**
 * The one home of what is half written, by conversation. It stays when one looks elsewhere, and an upload goes on. Files
 * last as long as the page, words longer: see `keepDrafts`.
 */
export const useDrafts = create<Readonly<Record<string, Draft>>>()(() => ({}));

export const draftIn = (conversationId: string): Draft => useDrafts.getState()[conversationId] ?? NO_DRAFT;

export function changeDraft(conversationId: string, change: (draft: Draft) => Draft): void {
  useDrafts.setState({ [conversationId]: change(draftIn(conversationId)) });
}

/** The person has changed the text. Whoever writes on has read why it came back. */
export const writeDraft = (conversationId: string, text: string): void =>
  changeDraft(conversationId, draft =>
    takeBack({ ...draft, text, inField: [], error: draft.files.length > 0 ? draft.error : '' }),
  );

/** Null for an answer to nobody. */
export const answerInDraft = (conversationId: string, replyTo: Message | null): void =>
  changeDraft(conversationId, draft => takeBack({ ...draft, replyTo }));

export const editInDraft = (conversationId: string, edit: Edit | null): void =>
  changeDraft(conversationId, draft => ({ ...draft, edit }));

function pendingFile(file: File): PendingAttachment {
  const url = URL.createObjectURL(file);
  return {
    id: url,
    file,
    url,
    kind: attachmentKind(file.type),
    name: file.name,
    description: '',
    spoiler: false,
    progress: 0,
  };
}

/** `details`: what is known of the files already, such as their name. */
export function addToDraft(
  conversationId: string,
  files: readonly File[],
  details: Partial<Pick<PendingAttachment, 'name'>> = {},
): void {
  const added = files.map(file => ({ ...pendingFile(file), ...details }));
  changeDraft(conversationId, draft => ({ ...draft, files: [...draft.files, ...added] }));
}

/** Another file takes the place of one that waits, such as a turned picture. It keeps what was said about it. */
export function replaceInDraft(conversationId: string, item: PendingAttachment, file: File): void {
  URL.revokeObjectURL(item.url);
  const { id, name, description, spoiler } = item;
  changeFile(conversationId, item.url, {
    ...pendingFile(file),
    id,
    name,
    description,
    spoiler,
    upload: undefined,
  });
}

export function removeFromDraft(conversationId: string, url: string): void {
  URL.revokeObjectURL(url);
  changeDraft(conversationId, draft => {
    const files = draft.files.filter(file => file.url !== url);
    return { ...draft, files, error: files.length > 0 || draft.text ? draft.error : '' };
  });
}

export const changeFile = (conversationId: string, url: string, change: Partial<PendingAttachment>): void =>
  changeDraft(conversationId, draft => ({
    ...draft,
    files: draft.files.map(file => (file.url === url ? { ...file, ...change } : file)),
  }));
