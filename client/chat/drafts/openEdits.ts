import type { Conversation, Message } from '#core/messages/conversation.ts';
import { getFailureText } from '#core/requests/failure.ts';
import { showChatFailure } from '../chatNotices.ts';
import { changeDraft, type Edit, getDraft } from './drafts.ts';
import { returnText } from './field.ts';

export const setEdit = (draftId: string, edit: Edit | null): void =>
  changeDraft(draftId, draft => ({ ...draft, edit }));

/** Opens a message for editing, or continues its edit. There is one edit at a time. */
export function startEdit(draftId: string, { id, content }: Pick<Message, 'id' | 'content'>): void {
  const { edit } = getDraft(draftId);
  const open = edit?.messageId === id ? edit : { messageId: id, text: content, error: '' };
  setEdit(draftId, { ...open, shouldTakeFocus: true });
}

/** Returns the text of the open edit to the field. Call this if the message was deleted elsewhere. */
export function returnEdit(draftId: string): void {
  const { edit } = getDraft(draftId);
  setEdit(draftId, null);
  if (edit) returnText(draftId, edit.text, 'The message you were editing was deleted.');
}

/** Saves the open edit, which stays open until that succeeds. */
export async function saveEdit(conversation: Conversation): Promise<void> {
  const { id } = conversation;
  const { edit } = getDraft(id);
  if (!edit) return;
  const { messageId, text } = edit;
  const getCurrent = () => {
    const current = getDraft(id).edit;
    return current?.messageId === messageId ? current : null;
  };
  try {
    await conversation.edit(messageId, text.trim());
    // The user may have continued to type.
    if (getCurrent()?.text === text) setEdit(id, null);
  } catch (failure) {
    const current = getCurrent();
    if (current) setEdit(id, { ...current, error: getFailureText(failure) });
    else showChatFailure(conversation, 'Could not save your changes to the message.', failure);
  }
}
