import type { OutgoingAttachment } from '#contract/talk/messages.ts';
import type { Conversation } from '#core/messages/conversation.ts';
import { sendErrorText } from '../sendErrorText.ts';
import { changeDraft } from './drafts.ts';

/** Sends a GIF or sticker as a message of its own. What is being written stays. */
export async function sendMedia(conversation: Conversation, media: OutgoingAttachment): Promise<void> {
  const { id, kind, state, send } = conversation;
  const showError = (error: string) => changeDraft(id, draft => ({ ...draft, error }));
  showError('');
  try {
    await send('', media);
  } catch (failure) {
    console.error('Could not send direct-message media', failure);
    if (kind === 'direct') showError('Could not send the media. Please try again.');
    // What the server has said itself is shown already.
    else if (!state().refusal) showError(sendErrorText(conversation, failure));
  }
}
