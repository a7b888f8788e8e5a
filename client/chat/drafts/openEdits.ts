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

/**
 * A message may change elsewhere before anything is written in its field, which then would bring the old text back. When
 * it is deleted, what was written has no place left but the field below.
 */
function followMessages(): void {
  for (const draftId of Object.keys(useDrafts.getState())) {
    const { chat, edit } = draftIn(draftId);
    if (!chat || !edit) continue;
    const isUntouched = edit.text === edit.original;
    const now = messagesIn(chat).find(({ id }) => id === edit.messageId)?.content;
    if (now !== undefined && now !== edit.text && isUntouched) {
      editInDraft(draftId, { ...edit, text: now, original: now });
    } else if (isDeleted(chat, edit.messageId)) {
      editInDraft(draftId, null);
      if (!isUntouched)
        returnWords(draftId, unsentWords(edit.text, null, 'The message you were editing was deleted.'));
    }
  }
}

/** Gives the end. */
export const watchEdits = (): (() => void) =>
  together([useChat.subscribe(followMessages), useSocial.subscribe(followMessages)]);
