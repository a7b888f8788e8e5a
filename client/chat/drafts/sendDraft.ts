import type { Conversation } from '#core/messages/conversation.ts';
import { isBlank } from '#rules/text/cleanName.ts';
import { changeDraft, getDraft, type OutboxMessage } from './drafts.ts';
import { replyInDraft } from './field.ts';
import { addToOutbox, VOICE_MESSAGE } from './outbox.ts';
import { createPendingFile } from './tray.ts';

/**
 * Sends what is in the field and its tray. Each file becomes a message of its own, the first one with the text. The field is
 * free immediately.
 */
export async function sendDraft(conversation: Conversation, draftId = conversation.id): Promise<void> {
  const { text, replyTo, files } = getDraft(draftId);
  if (isBlank(text) && files.length === 0) return;
  changeDraft(draftId, draft => ({ ...draft, text: '', replyTo: null, files: [], error: '' }));
  const [first, ...others] = files;
  await addToOutbox(
    draftId,
    { conversation, text: text.trim(), replyTo, file: first },
    ...others.map(file => ({ conversation, text: '', replyTo: null, file })),
  );
}

/** Sends something without the field's text, such as a GIF. */
export const sendSeparately = (
  conversation: Conversation,
  { text = '', gif }: Partial<Pick<OutboxMessage, 'text' | 'gif'>>,
): Promise<void> => addToOutbox(conversation.id, { conversation, text, replyTo: null, gif });

/** Sends a voice message without the field's text. */
export function sendRecording(conversation: Conversation, recording: File): Promise<void> {
  const { id } = conversation;
  const { replyTo } = getDraft(id);
  replyInDraft(id, null);
  const file = createPendingFile(recording, { name: VOICE_MESSAGE });
  return addToOutbox(id, { conversation, text: '', replyTo, file });
}
