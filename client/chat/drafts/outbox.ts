import type { UploadResult } from '#contract/chat/media.ts';
import type { OutgoingAttachment } from '#contract/chat/messages.ts';
import { oneAtATime } from '#core/async.ts';
import { getHub, waitForConnection } from '#core/hub/chatHub.ts';
import { retryAcrossConnections } from '#core/hub/retryUntilAnswered.ts';
import { getChats } from '#core/messages/baseConversation.ts';
import { showLateFailure } from '#core/notifications/toastMessage.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { createId } from '#core/records/createId.ts';
import {
  Failure,
  getFailureKind,
  getFailureText,
  isRefused,
  UnreadableFile,
} from '#core/requests/failure.ts';
import { uploadFile } from '#core/requests/upload.ts';
import { copyKnownSize } from '../message/attachment/pictureSizes.ts';
import { canChangeText } from '../writing/composing.ts';
import { loadNewestId, wasPosted } from './arrivals.ts';
import { changeDraft, getDraft, joinLines, type OutboxMessage } from './drafts.ts';
import { toAttachment } from './tray.ts';

const NOT_SENT = 'Could not send the message. Please try again.';

export const VOICE_MESSAGE = 'Voice message';

/** Sends messages after those that are already being sent. Resolves when each was posted or has returned to the field. */
export function addToOutbox(
  draftId: string,
  ...messages: readonly Omit<OutboxMessage, 'id'>[]
): Promise<void> {
  const added = messages.map(message => ({ ...message, id: createId() }));
  changeDraft(draftId, draft => ({ ...draft, error: '', outbox: [...draft.outbox, ...added] }));
  return sendOutbox(draftId);
}

const changeInOutbox = (draftId: string, id: string, change: Partial<OutboxMessage>): void =>
  changeDraft(draftId, draft => ({
    ...draft,
    outbox: draft.outbox.map(one => (one.id === id ? { ...one, ...change } : one)),
  }));

/** Posts the messages of an outbox in order. If one fails, it returns to the field together with the texts and files after it. */
export const sendOutbox = oneAtATime(async draftId => {
  for (let [next] = getDraft(draftId).outbox; next; [next] = getDraft(draftId).outbox) {
    try {
      await post(draftId, next);
      URL.revokeObjectURL(next.file?.url ?? '');
      changeDraft(draftId, draft => ({ ...draft, outbox: draft.outbox.slice(1) }));
    } catch (failure) {
      await canChangeText();
      const error = getErrorText(next, failure);
      returnOutbox(draftId, error);
      const { kind, id } = next.conversation;
      if (getChats(kind).activeId !== id) showLateFailure('Sending your message', failure, error);
    }
  }
});

/** Puts unsent messages before what the user has written since. */
const returnOutbox = (draftId: string, error: string): void =>
  changeDraft(draftId, draft => ({
    ...draft,
    text: joinLines([...draft.outbox, draft].map(({ text }) => text)),
    replyTo: draft.replyTo ?? draft.outbox.find(({ replyTo }) => replyTo)?.replyTo ?? null,
    files: [...draft.outbox.flatMap(({ file = [] }) => file), ...draft.files],
    // The field can't hold a GIF, so those after the failed message are sent.
    outbox: draft.outbox.slice(1).filter(({ gif }) => gif),
    error,
  }));

/**
 * Posts a message exactly once. If the connection is lost, waits for the next one, and only sends the message again if it has
 * not arrived.
 */
async function post(draftId: string, { id, conversation, ...message }: OutboxMessage): Promise<void> {
  const { text, replyTo, file, gif = null } = message;
  // The previous page was sending this message.
  if (message.after !== undefined) {
    if (await wasPosted(conversation, message.after, { text })) return;
    throw new Failure('unsent', NOT_SENT);
  }
  const attachment = file ? await upload(draftId, id, file) : gif;
  const hub = getHub();
  const after = await retryAcrossConnections(() => loadNewestId(conversation));
  changeInOutbox(draftId, id, { after });
  for (;;) {
    const { connectionId } = hub;
    try {
      return await conversation.send(text, attachment, replyTo?.id);
    } catch (failure) {
      if (isRefused(failure)) throw failure;
      if (getFailureKind(failure) === 'unknown') {
        if (await wasPosted(conversation, after, { text, attachment })) return;
        // The connection is fine, so the server has failed, and trying again would not help.
        if (hub.connectionId === connectionId) throw failure;
      }
      if (hub.state !== 'Connected') await waitForConnection();
      // The user has signed out.
      if (getHub() !== hub) throw failure;
    }
  }
}

/** Uploads a file, unless the server already has it. */
async function upload(
  draftId: string,
  id: string,
  file: NonNullable<OutboxMessage['file']>,
): Promise<OutgoingAttachment> {
  const change = (changed: Partial<typeof file>) =>
    changeInOutbox(draftId, id, { file: { ...file, ...changed } });
  const result = file.upload ?? (await uploadFile<UploadResult>(file.file, progress => change({ progress })));
  change({ upload: result, progress: 1 });
  copyKnownSize(file.url, getMediaUrl(result.url));
  return toAttachment(file, result);
}

/** Direct conversations have fixed texts. Channels show the server's reason. */
function getErrorText({ conversation: { kind }, file, gif }: OutboxMessage, failure: unknown): string {
  if (failure instanceof UnreadableFile) return failure.message;
  if (file?.name === VOICE_MESSAGE) return 'Could not send the voice message';
  if (kind === 'channel') return getFailureText(failure, file || gif ? 'Upload failed.' : NOT_SENT);
  const what = file ? 'attachment' : gif ? 'media' : 'message';
  console.error(`Could not send direct ${what}`, failure);
  return `Could not send the ${what}. Please try again.`;
}
