import type { Conversation, Message } from '#core/messages/conversation.ts';
import { sendErrorText } from '../sendErrorText.ts';
import { useUnsent } from './unsent.ts';

/** Sends a message of text alone. If the server does not take it, it is kept for the text field. */
export async function sendText(conversation: Conversation, text: string, replyTo: Message | null) {
  const { keep } = useUnsent.getState();
  const { id, state, send } = conversation;
  const refusalBefore = state().refusal;
  try {
    await send(text, null, replyTo?.id ?? null);
  } catch (failure) {
    const error = sendErrorText(conversation, failure);
    keep(id, { text, replyTo, error });
    return;
  }
  // The server may also answer with a notice, which arrives before the send has ended and is shown by itself.
  const { refusal } = state();
  if (refusal && refusal !== refusalBefore) keep(id, { text, replyTo, error: '' });
}
