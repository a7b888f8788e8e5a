import { ignoreFailure } from '#core/async.ts';
import { subscribeMissed } from '#core/hub/missed.ts';
import { untilAnswered } from '#core/hub/untilAnswered.ts';
import { together } from '#core/listeners.ts';
import { useChat } from '#core/messages/chat.ts';
import type { Message } from '#core/messages/conversation.ts';
import { useSocial } from '#core/messages/social.ts';
import { api } from '#core/requests/api.ts';
import { messagesIn, wholeFrom } from './arrivals.ts';
import { draftIn, editInDraft, returnWords, useDrafts } from './drafts.ts';

/**
 * A message may change elsewhere before anything is written in its field, which then would bring the old text back. When
 * it is deleted, what was written has no place left but the field below. `now` is its text, or null without a message.
 */
function follow(draftId: string, messageId: number, now: string | null): void {
  const { edit } = draftIn(draftId);
  if (edit?.messageId !== messageId || now === edit.text) return;
  const isUntouched = edit.text === edit.original;
  if (now !== null && isUntouched) editInDraft(draftId, { ...edit, text: now, original: now });
  if (now !== null) return;
  editInDraft(draftId, null);
  if (!isUntouched) returnWords(draftId, { text: edit.text }, 'The message you were editing was deleted.');
}

function followList(draftId: string): void {
  const { chat, edit } = draftIn(draftId);
  if (!chat || !edit) return;
  const message = messagesIn(chat).find(({ id }) => id === edit.messageId);
  // Of what is older than the loaded messages, the list cannot tell.
  if (message || edit.messageId >= wholeFrom(chat)) follow(draftId, edit.messageId, message?.content ?? null);
}

/** After a long absence, the list may no longer reach back to it. */
async function lookBeyondList(draftId: string): Promise<void> {
  const { chat, edit } = draftIn(draftId);
  if (!chat || !edit) return;
  const { messageId } = edit;
  const request: (chatId: string, before: number) => Promise<readonly Message[]> =
    chat.kind === 'channel' ? api.history : api.dmHistory;
  // If it is there, it is the last one before the next.
  const last = (await untilAnswered(() => request(chat.id, messageId + 1))).at(-1);
  follow(draftId, messageId, last?.id === messageId ? last.content : null);
}

/** Gives the end. */
export function watchEdits(): () => void {
  const forAll = (run: (draftId: string) => unknown) => () => {
    for (const draftId of Object.keys(useDrafts.getState())) run(draftId);
  };
  return together([
    useChat.subscribe(forAll(followList)),
    useSocial.subscribe(forAll(followList)),
    subscribeMissed(forAll(id => ignoreFailure(lookBeyondList(id), 'the next connection looks again'))),
  ]);
}
