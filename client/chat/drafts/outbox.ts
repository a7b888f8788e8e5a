import type { UploadResult } from '#contract/chat/media.ts';
import type { OutgoingAttachment } from '#contract/chat/messages.ts';
import { oneAtATime } from '#core/async.ts';
import { getChats } from '#core/messages/baseConversation.ts';
import type { ChatRef } from '#core/messages/conversation.ts';
import { conversationsNow } from '#core/messages/conversations.ts';
import { showLateFailure } from '#core/notifications/toastMessage.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { createId } from '#core/records/createId.ts';
import { getFailureText, UnreadableFile } from '#core/requests/failure.ts';
import { uploadFile } from '#core/requests/upload.ts';
import { findServerOfChannel, getServerLists } from '#core/servers/serverLists.ts';
import { copyKnownSize } from '../message/attachment/pictureSizes.ts';
import { canChangeText } from '../writing/composing.ts';
import { changeDraft, getDraft, joinUnsent, type OutboxMessage } from './drafts.ts';
import { postOnce } from './postOnce.ts';
import { toAttachment } from './tray.ts';

const NOT_SENT = 'Could not send the message. Please try again.';

export const VOICE_MESSAGE = 'Voice message';

/**
 * Sends messages after those that are already being sent. Only a GIF doesn't wait. Resolves when each was posted or has
 * returned to the field.
 */
export function addToOutbox(
  draftId: string,
  ...messages: readonly Omit<OutboxMessage, 'id'>[]
): Promise<void> {
  const added = messages.map(message => ({ ...message, id: createId() }));
  changeDraft(draftId, draft => ({ ...draft, error: '', outbox: [...draft.outbox, ...added] }));
  const gif = added.find(message => message.gif);
  return gif ? sendMessage(draftId, gif) : sendOutbox(draftId);
}

const changeInOutbox = (draftId: string, id: string, change: Partial<OutboxMessage>): void =>
  changeDraft(draftId, draft => ({
    ...draft,
    outbox: draft.outbox.map(one => (one.id === id ? { ...one, ...change } : one)),
  }));

const findNext = (draftId: string) => getDraft(draftId).outbox.find(({ gif }) => !gif);

/** Posts the texts and files of an outbox in order. */
const sendOutbox = oneAtATime(async draftId => {
  for (let next = findNext(draftId); next; next = findNext(draftId)) await sendMessage(draftId, next);
});

async function sendMessage(draftId: string, message: OutboxMessage): Promise<void> {
  try {
    const { id, file, gif = null } = message;
    await postOnce({ ...message, attachment: file ? await upload(draftId, id, file) : gif });
    URL.revokeObjectURL(message.file?.url ?? '');
    changeDraft(draftId, draft => ({
      ...draft,
      outbox: draft.outbox.filter(({ id }) => id !== message.id),
    }));
  } catch (failure) {
    await canChangeText();
    const error = getErrorText(message, failure);
    returnMessage(draftId, message, error);
    const { kind, id } = message.conversation;
    if (getChats(kind).activeId !== id)
      showLateFailure(`Could not send your message${getRecipient(message.conversation)}.`, failure);
  }
}

/** Returns whom a message is for, so that the user finds it again, or nothing if the channel or person isn't loaded yet. */
function getRecipient({ kind, id }: ChatRef): string {
  const name =
    kind === 'direct'
      ? conversationsNow().find(one => one.id === id)?.user.displayName
      : getServerLists(findServerOfChannel(id) ?? null).channels?.find(one => one.id === id)?.name;
  if (!name) return '';
  return kind === 'direct' ? ` to ${name}` : ` to #${name}`;
}

/** Returns a failed message to the field, together with the texts and files after it. A GIF is only removed. */
const returnMessage = (draftId: string, { id, gif }: OutboxMessage, error: string): void =>
  changeDraft(draftId, draft => {
    const returned = draft.outbox.filter(one => (gif ? one.id === id : !one.gif));
    return {
      ...draft,
      text: joinUnsent(returned, draft),
      replyTo: draft.replyTo ?? returned.find(({ replyTo }) => replyTo)?.replyTo ?? null,
      files: [...returned.flatMap(({ file = [] }) => file), ...draft.files],
      outbox: draft.outbox.filter(one => !returned.includes(one)),
      error,
    };
  });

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
