import { together } from '#core/listeners.ts';
import { useChat } from '#core/messages/chat.ts';
import type { ChatRef } from '#core/messages/conversation.ts';
import { useSocial } from '#core/messages/social.ts';
import { messagesIn } from './arrivals.ts';
import { draftIn, editInDraft, returnWords, unsentWords, useDrafts } from './drafts.ts';

const isCurrent = ({ kind, id }: ChatRef) =>
  kind === 'channel' ? useChat.getState().isCurrent(id) : useSocial.getState().isDmCurrent(id);

const isComplete = ({ kind, id }: ChatRef) =>
  (kind === 'channel' ? useChat.getState().historyComplete : useSocial.getState().dmHistoryComplete)[id];

/** Of what is older than the loaded messages, nobody knows. */
function isDeleted(chat: ChatRef, messageId: number): boolean {
  const messages = messagesIn(chat);
  const isInReach = isComplete(chat) || messageId >= (messages[0]?.id ?? 0);
  return isCurrent(chat) && isInReach && !messages.some(({ id }) => id === messageId);
}

/** When a message is deleted while its text is being changed, that text has no place left but the field below. */
function returnEdits(): void {
  for (const draftId of Object.keys(useDrafts.getState())) {
    const { chat, edit } = draftIn(draftId);
    if (!chat || !edit || !isDeleted(chat, edit.messageId)) continue;
    editInDraft(draftId, null);
    if (edit.text !== edit.original)
      returnWords(draftId, unsentWords(edit.text, null, 'The message you were editing was deleted.'));
  }
}

/** Gives the end. */
export const watchEdits = (): (() => void) =>
  together([useChat.subscribe(returnEdits), useSocial.subscribe(returnEdits)]);
