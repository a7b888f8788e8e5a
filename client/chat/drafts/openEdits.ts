import { ignoreFailure, oneAtATime } from '#core/async.ts';
import { subscribeMissed } from '#core/hub/missed.ts';
import { untilAnswered } from '#core/hub/untilAnswered.ts';
import { together } from '#core/listeners.ts';
import { useChat } from '#core/messages/chat.ts';
import { chatsOfKind } from '#core/messages/chatIn.ts';
import type { Conversation, Message } from '#core/messages/conversation.ts';
import { useSocial } from '#core/messages/social.ts';
import { failureText, fateOf, isRefused } from '#core/requests/failure.ts';
import { tellInChat } from '../lastingChange.ts';
import { getCompleteFrom, getLoadedMessages } from './arrivals.ts';
import { changeDraft, type Draft, type Edit, forAllDrafts, getDraft } from './drafts.ts';
import { addToOutbox, returnText } from './outbox.ts';
import { showUnsentNotice } from './unsentNotice.ts';

export const setEdit = (draftId: string, edit: Edit | null): void =>
  changeDraft(draftId, draft => ({ ...draft, edit }));

export const isTouched = ({ text, original }: Edit) => text !== original;

/** Another one for each time that somebody comes to the edit; null while nobody is at it. */
export const getVisit = (edit: Edit | null | undefined): number | null =>
  edit?.isActive ? (edit.visit ?? 0) : null;

/** An edit that was begun earlier goes on with its text, also after another message was edited in between. */
export function startEdit(draftId: string, { id, content }: Pick<Message, 'id' | 'content'>): void {
  follow(draftId, id, content);
  changeDraft(draftId, draft => {
    const begun = editsIn(draft).filter(isTouched);
    const edit = begun.find(({ messageId }) => messageId === id) ?? {
      messageId: id,
      text: content,
      original: content,
    };
    const visit = (draft.edit?.visit ?? 0) + 1;
    return {
      ...draft,
      edit: { ...edit, isActive: true, visit },
      otherEdits: begun.filter(one => one !== edit),
    };
  });
}

const editsIn = ({ edit, otherEdits }: Draft) => (edit ? [edit, ...otherEdits] : otherEdits);

const editOf = (draftId: string, messageId: number): Edit | undefined =>
  editsIn(getDraft(draftId)).find(edit => edit.messageId === messageId);

/** Null ends an edit. */
const replaceEdit = (draftId: string, before: Edit, after: Edit | null): void =>
  changeDraft(draftId, draft => ({
    ...draft,
    edit: draft.edit === before ? after : draft.edit,
    otherEdits: draft.otherEdits.flatMap(one => (one === before ? (after ?? []) : one)),
  }));

/** Nobody has written on in it since its text was sent, and the message has that by now. */
const isDone = ({ isActive, sent = [], text }: Edit, now: string | null): boolean =>
  !isActive && text.trim() === now && sent.includes(now);

/** Changes the message that is being edited. Its field stays open until that is done, and if it fails. */
export async function saveEdit(conversation: Conversation): Promise<void> {
  const { id } = conversation;
  const { edit } = getDraft(id);
  if (!edit) return;
  const { messageId } = edit;
  const text = edit.text.trim();
  const sent = [...(edit.sent ?? []), text];
  setEdit(id, { ...edit, isActive: false, isSaving: true, error: '', sent });
  try {
    await conversation.edit(messageId, text);
    const now = editOf(id, messageId);
    if (now) replaceEdit(id, now, isDone(now, text) ? null : { ...now, isSaving: false });
  } catch (failure) {
    const now = editOf(id, messageId);
    // The message has the new text, and only the answer got lost.
    if (!now) return;
    const isConnectionError = !isRefused(failure);
    replaceEdit(id, now, { ...now, isSaving: false, error: failureText(failure), isConnectionError });
    // An older message may have been deleted without the list showing it. Then the edit has no field to return to.
    if (isRefused(failure)) void ignoreFailure(lookBeyondList(id), 'the next connection looks again');
    const isUnknown = fateOf(failure) === 'unknown';
    const title = isUnknown ? 'Your change may not be saved' : 'Your change was not saved';
    // Another message is being edited by now, and only that has a field.
    if (getDraft(id).edit?.messageId !== messageId) tellInChat(conversation, title);
    showUnsentNotice(id, title);
  }
}

/**
 * What remains of an edit when its message was changed or deleted elsewhere; null if nothing does. An edit is valid only
 * over the text that it was begun with. One that somebody is at stays, and one that is being saved over the change.
 */
function changeOver(now: string | null, edit: Edit, isOpen: boolean): Edit | null {
  if (now === edit.original) return edit;
  if (now === null) return null;
  if (!isTouched(edit)) return { ...edit, text: now, original: now };
  if (now === edit.text || edit.sent?.includes(now)) return { ...edit, original: now, error: '' };
  return edit.isSaving || (isOpen && edit.isActive) ? edit : null;
}

/** Updates the edits of a message that was changed elsewhere. `now` is its text, or null when it was deleted. */
function follow(draftId: string, messageId: number, now: string | null): void {
  const before = editOf(draftId, messageId);
  if (!before) return;
  const isSaved = isDone(before, now);
  const after = isSaved ? null : changeOver(now, before, before === getDraft(draftId).edit);
  if (after === before) return;
  replaceEdit(draftId, before, after);
  if (after || isSaved || !isTouched(before)) return;
  const { text } = before;
  if (now === null) returnText(draftId, { text }, 'The message you were editing was deleted.');
  else
    addToOutbox(draftId, {
      text,
      state: 'refused',
      error: 'The message you were editing was changed elsewhere.',
    });
}

function followList(draftId: string): void {
  const draft = getDraft(draftId);
  const { chat } = draft;
  if (!chat) return;
  // Older messages are not in the list, and after a lost connection none is certain: the list may be older than what is
  // known already.
  for (const { messageId } of editsIn(draft).filter(edit => edit.messageId >= getCompleteFrom(chat))) {
    const message = getLoadedMessages(chat).find(({ id }) => id === messageId);
    follow(draftId, messageId, message?.content ?? null);
  }
}

/** After a long absence, the list may no longer reach back to it. */
const lookBeyondList = oneAtATime(async draftId => {
  const draft = getDraft(draftId);
  const { chat } = draft;
  if (!chat) return;
  for (const { messageId } of editsIn(draft)) {
    const message = await untilAnswered(() => chatsOfKind(chat.kind).find(chat.id, messageId));
    follow(draftId, messageId, message?.content ?? null);
  }
});

/** Keeps the edits in step with their messages. Gives the function that ends it. */
export function watchEdits(): () => void {
  return together([
    useChat.subscribe(forAllDrafts(followList)),
    useSocial.subscribe(forAllDrafts(followList)),
    subscribeMissed(forAllDrafts(id => ignoreFailure(lookBeyondList(id), 'the next connection looks again'))),
  ]);
}
