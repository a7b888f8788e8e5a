import { ignoreFailure, oneAtATime } from '#core/async.ts';
import { subscribeMissed } from '#core/hub/missed.ts';
import { retryUntilAnswered } from '#core/hub/retryUntilAnswered.ts';
import { combineStops } from '#core/listeners.ts';
import { getChats } from '#core/messages/baseConversation.ts';
import { useChat } from '#core/messages/chat.ts';
import type { Conversation, Message } from '#core/messages/conversation.ts';
import { useSocial } from '#core/messages/social.ts';
import { getFailureKind, getFailureText, isRefused } from '#core/requests/failure.ts';
import { showChatNotice } from '../reliableChange.ts';
import { getCompleteFrom, getLoadedMessages } from './arrivals.ts';
import { changeDraft, type Draft, type Edit, forAllDrafts, getDraft } from './drafts.ts';
import { addToOutbox, returnText } from './outbox.ts';
import { showUnsentNotice } from './unsentNotice.ts';

/**
 * Unsaved edits of posted messages. One of them is open in the list, and the others wait until their message is edited again.
 * An edit is only valid for the text it was started with. If the message is changed or deleted elsewhere, the edit's text is
 * returned to the user as an unsent message, so that it doesn't overwrite the change.
 */

export const setEdit = (draftId: string, edit: Edit | null): void =>
  changeDraft(draftId, draft => ({ ...draft, edit }));

export const hasChanged = ({ text, original }: Edit) => text !== original;

/** Returns a new number each time the user starts or continues the edit, and null while they are not editing. */
export const getVisit = (edit: Edit | null | undefined): number | null =>
  edit?.isActive ? (edit.visit ?? 0) : null;

/** Opens a message for editing, or continues its unsaved edit. */
export function startEdit(draftId: string, { id, content }: Pick<Message, 'id' | 'content'>): void {
  updateEdit(draftId, id, content);
  changeDraft(draftId, draft => {
    const unsaved = getEdits(draft).filter(hasChanged);
    const edit = unsaved.find(({ messageId }) => messageId === id) ?? {
      messageId: id,
      text: content,
      original: content,
    };
    const visit = (draft.edit?.visit ?? 0) + 1;
    return {
      ...draft,
      edit: { ...edit, isActive: true, visit },
      otherEdits: unsaved.filter(one => one !== edit),
    };
  });
}

const getEdits = ({ edit, otherEdits }: Draft) => (edit ? [edit, ...otherEdits] : otherEdits);

const findEdit = (draftId: string, messageId: number): Edit | undefined =>
  getEdits(getDraft(draftId)).find(edit => edit.messageId === messageId);

/** `after` is null to remove the edit. */
const replaceEdit = (draftId: string, before: Edit, after: Edit | null): void =>
  changeDraft(draftId, draft => ({
    ...draft,
    edit: draft.edit === before ? after : draft.edit,
    otherEdits: draft.otherEdits.flatMap(one => (one === before ? (after ?? []) : one)),
  }));

/** True if the message has the edit's text, and the user hasn't continued the edit since it was sent. */
const isSaved = ({ isActive, sent = [], text }: Edit, content: string | null): boolean =>
  !isActive && text.trim() === content && sent.includes(content);

/** Saves the open edit, which stays open until that succeeds. */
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
    const now = findEdit(id, messageId);
    if (now) replaceEdit(id, now, isSaved(now, text) ? null : { ...now, isSaving: false });
  } catch (failure) {
    const now = findEdit(id, messageId);
    // If the edit is gone, it was saved, and only the response was lost.
    if (!now) return;
    const isConnectionError = !isRefused(failure);
    replaceEdit(id, now, { ...now, isSaving: false, error: getFailureText(failure), isConnectionError });
    // The message may have been deleted. If it is older than the loaded list, only the server knows.
    if (isRefused(failure)) void ignoreFailure(updateFromServer(id), 'it is checked again on reconnect');
    const isUnknown = getFailureKind(failure) === 'unknown';
    const title = isUnknown ? 'Your edit may not have been saved' : 'Your edit was not saved';
    // The user is already editing another message, so this one has no field that could show the error.
    if (getDraft(id).edit?.messageId !== messageId) showChatNotice(conversation, title);
    showUnsentNotice(id, title);
  }
}

/**
 * Returns the edit after its message was changed elsewhere to `content`, or deleted (null). Returns null if the edit is no
 * longer valid. An edit stays valid while the user is typing in it or it is being saved.
 */
function afterMessageChange(edit: Edit, content: string | null, isOpen: boolean): Edit | null {
  if (content === edit.original) return edit;
  if (content === null) return null;
  if (!hasChanged(edit)) return { ...edit, text: content, original: content };
  if (content === edit.text || edit.sent?.includes(content)) return { ...edit, original: content, error: '' };
  return edit.isSaving || (isOpen && edit.isActive) ? edit : null;
}

/** Updates the edit of a message to the message's current text, or null if the message was deleted. */
function updateEdit(draftId: string, messageId: number, content: string | null): void {
  const before = findEdit(draftId, messageId);
  if (!before) return;
  const isDone = isSaved(before, content);
  const after = isDone ? null : afterMessageChange(before, content, before === getDraft(draftId).edit);
  if (after === before) return;
  replaceEdit(draftId, before, after);
  if (after || isDone || !hasChanged(before)) return;
  const { text } = before;
  if (content === null) returnText(draftId, { text }, 'The message you were editing was deleted.');
  else
    addToOutbox(draftId, {
      text,
      state: 'refused',
      error:
        "You changed this message somewhere else, so this version wasn't saved. Sending it posts a new message.",
    });
}

function updateFromList(draftId: string): void {
  const draft = getDraft(draftId);
  const { chat } = draft;
  if (!chat) return;
  // Skip messages that are older than the list, or all of them if the list may be outdated after a lost connection.
  for (const { messageId } of getEdits(draft).filter(edit => edit.messageId >= getCompleteFrom(chat))) {
    const message = getLoadedMessages(chat).find(({ id }) => id === messageId);
    updateEdit(draftId, messageId, message?.content ?? null);
  }
}

/** Like `updateFromList`, but also works for messages that are older than the loaded list. */
const updateFromServer = oneAtATime(async draftId => {
  const draft = getDraft(draftId);
  const { chat } = draft;
  if (!chat) return;
  for (const { messageId } of getEdits(draft)) {
    const message = await retryUntilAnswered(() => getChats(chat.kind).find(chat.id, messageId));
    updateEdit(draftId, messageId, message?.content ?? null);
  }
});

/** Updates the edits whenever their messages change. Returns a function that stops it. */
export function watchEdits(): () => void {
  return combineStops([
    useChat.subscribe(forAllDrafts(updateFromList)),
    useSocial.subscribe(forAllDrafts(updateFromList)),
    subscribeMissed(
      forAllDrafts(id => ignoreFailure(updateFromServer(id), 'it is checked again on reconnect')),
    ),
  ]);
}
