import type { UploadResult } from '#contract/talk/media.ts';
import type { OutgoingAttachment } from '#contract/talk/messages.ts';
import type { Conversation } from '#core/messages/conversation.ts';
import { uploadFile } from '#core/requests/upload.ts';
import { sendErrorText } from '../sendErrorText.ts';
import { answerInDraft, changeDraft, draftIn } from './drafts.ts';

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

/** Sends what the microphone has recorded. A failure passes to the recorder, which keeps the recording. */
export async function sendRecording({ id, send }: Conversation, recording: File): Promise<void> {
  const { replyTo } = draftIn(id);
  changeDraft(id, draft => ({ ...draft, isSending: true, error: '' }));
  try {
    const { url, type, size } = await uploadFile<UploadResult>(recording);
    await send('', { url, name: 'Voice message', type: type || recording.type, size }, replyTo?.id);
    if (replyTo && draftIn(id).replyTo === replyTo) answerInDraft(id, null);
  } finally {
    changeDraft(id, draft => ({ ...draft, isSending: false }));
  }
}
