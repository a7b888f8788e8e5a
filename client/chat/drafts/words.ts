import { newId } from '#core/records/newId.ts';
import { mayChangeText } from '../writing/composing.ts';
import {
  changeDraft,
  type Draft,
  draftIn,
  draftsFor,
  type Edit,
  hasFailed,
  NO_DRAFT,
  useDrafts,
  type Words,
  type WordsState,
  waitingIn,
} from './drafts.ts';
import { tellUnsent } from './tellUnsent.ts';

export const NOT_SENT = 'Could not send the message. Please try again.';

export const NO_WORDS: Omit<Words, 'id'> = {
  state: 'waiting',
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

const isDone = ({ state }: Words) => state === 'posted' || state === 'gone';

/** Whether nothing that was written later has left the field, too. */
const isNewest = ({ words }: Draft, one: Words) => words.findLast(other => !isDone(other)) === one;

/** Whether a failed text can go back into the field: only if nothing newer is there or waits. */
const canGoBack = (draft: Draft, one: Words) =>
  !draft.text &&
  !draft.replyTo &&
  // Files that were chosen since would take it for their comment.
  (waitingIn(draft).length === 0 || one.file) &&
  isNewest(draft, one) &&
  !one.scheduledId &&
  (one.file || !one.attachment);

/**
 * Changes the state of a text; null removes it, once it is in the list or given up. A failed one goes back into the field,
 * if nothing else has been written since. Otherwise it stays above the field, and a user who has gone elsewhere is told.
 */
export function moveWords(draftId: string, id: string, state: WordsState | null, error = ''): void {
  const draft = draftIn(draftId);
  const words = wordsIn(draftId, id);
  if (!words) return;
  const { text, replyTo, attachment, file } = words;
  const others = draft.words.filter(one => one !== words);
  const isBack = state !== null && hasFailed({ state });
  if (isBack && canGoBack(draft, words)) {
    const files = file ? [file, ...draft.files] : draft.files;
    // An error where nothing waits is about files that ended with their page, and nothing else tells of them.
    const why = files.length === 0 && draft.error ? {} : { error, isLineError: state === 'unsent' };
    changeDraft(draftId, () => ({ ...draft, words: others, text, replyTo, files, ...why }));
  } else if (state && (text || attachment || file || !isBack)) {
    changeWords(draftId, id, { state, error });
  } else if (words.scheduledId && words.state !== 'gone') {
    changeWords(draftId, id, { state: 'gone' });
  } else {
    if (file) URL.revokeObjectURL(file.url);
    changeDraft(draftId, () => ({ ...draft, words: others }));
  }
  if (isBack && !hasFailed(words)) tellUnsent(draftId);
}

/**
 * Puts the comment of a file that stays in the tray before what was typed since: that alone would go with the file. Not into
 * an answer to another message. Gives whether it has done so.
 */
export async function returnComment(draftId: string, id: string): Promise<boolean> {
  if (!(await mayChangeText())) return false;
  const draft = draftIn(draftId);
  const comment = wordsIn(draftId, id);
  if (!comment?.text || !draft.text || !isNewest(draft, comment)) return false;
  const { replyTo } = comment;
  if (draft.replyTo && draft.replyTo.id !== replyTo?.id) return false;
  const text = [comment.text, draft.text].filter(Boolean).join('\n');
  changeDraft(draftId, () => ({ ...draft, text, replyTo }));
  changeWords(draftId, id, { text: '' });
  return true;
}

/** Empties the field, and adds its text to those that are to be sent. Gives its id. */
export function leaveField(draftId: string): string {
  const { text, replyTo } = draftIn(draftId);
  changeDraft(draftId, draft => ({ ...draft, text: '', replyTo: null, error: '' }));
  return addWords(draftId, { text: text.trim(), replyTo });
}

const forgetLineOf = (edit: Edit): Edit =>
  edit.isLineError && edit.error ? { ...edit, error: 'Please save this again.' } : edit;

/** At the return of the connection: removes the errors about it. Unsent texts stay unsent. */
export const forgetLine = (draftId: string): void =>
  changeDraft(draftId, draft => ({
    ...draft,
    error: draft.isLineError && draft.error ? 'Not sent.' : draft.error,
    words: draft.words.map(words => (words.state === 'unsent' ? { ...words, error: NOT_SENT } : words)),
    edit: draft.edit && forgetLineOf(draft.edit),
    otherEdits: draft.otherEdits.map(forgetLineOf),
  }));

/** Puts a text back that was never sent, such as that of a cancelled scheduled message. */
export const returnWords = (draftId: string, written: Partial<Words>, error: string): void =>
  moveWords(draftId, addWords(draftId, { ...written, state: 'refused' }), 'refused', error);

/** Deletes what is unsent in its field. What is being sent can still come back, if that fails. */
export function emptyField(draftId: string): void {
  const { files, words } = draftIn(draftId);
  for (const { url } of files) URL.revokeObjectURL(url);
  const { text, replyTo, error, corrections } = NO_DRAFT;
  changeDraft(draftId, draft => ({ ...draft, text, replyTo, error, corrections, files: [] }));
  for (const { id } of words.filter(hasFailed)) moveWords(draftId, id, null);
}

/** The same for all drafts of a conversation, with edits and forms. */
export function discardDrafts(chatId: string): void {
  for (const [draftId, { chat, forms }] of draftsFor(useDrafts.getState(), chatId)) {
    emptyField(draftId);
    for (const form of Object.values(forms)) form.forget();
    changeDraft(draftId, ({ uploads, words }) => ({ ...NO_DRAFT, chat, uploads, words }));
  }
}
