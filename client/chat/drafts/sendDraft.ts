import type { UploadResult } from '#contract/chat/media.ts';
import { createQueue, wait } from '#core/async.ts';
import { ensureConnected } from '#core/hub/chatHub.ts';
import type { Conversation } from '#core/messages/conversation.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { api } from '#core/requests/api.ts';
import {
  Failure,
  getFailureKind,
  getFailureText,
  isRefused,
  UNREACHABLE_TEXT,
  UnreadableFile,
} from '#core/requests/failure.ts';
import { uploadFile } from '#core/requests/upload.ts';
import { isBlank } from '#rules/text/cleanName.ts';
import { rejectInTable } from '../channelTable/useChannelTable.ts';
import { copyKnownSize } from '../message/attachment/pictureSizes.ts';
import { canChangeText } from '../writing/composing.ts';
import type { WhyUnsent } from './afterFailure.ts';
import { findArrivals, getScheduledTarget, loadNewestId } from './arrivals.ts';
import { changeDraft, getDraft, type OutboxMessage, openDraft } from './drafts.ts';
import {
  addToOutbox,
  changeInOutbox,
  findInOutbox,
  moveToOutbox,
  NOT_SENT,
  removeFromOutbox,
  returnMessage,
} from './outbox.ts';
import { createPendingFile, toAttachment } from './tray.ts';

/** Where a draft is sent: a conversation, or the chat of a 3D room. */
export type Destination = {
  readonly draftId: string;
  loadNewestId(): Promise<number>;
  send(message: OutboxMessage): Promise<unknown>;
  /** The error to show for a message that could not be sent. */
  getError(failure: unknown, message: Partial<OutboxMessage>): string;
  /**
   * Finds out which messages were posted although the response was lost. Resolves once that is
   * known, or can't be known now.
   */
  findArrivals(): Promise<unknown>;
};

/** How long the next message waits to find out whether the one before it was posted. */
const FIND_ARRIVALS_MS = 15_000;

/** Returns the destination for a conversation. A thread has a draft of its own. */
export function toConversation(conversation: Conversation, draftId = conversation.id): Destination {
  openDraft(conversation, draftId);
  return {
    draftId,
    loadNewestId: () => loadNewestId(conversation),
    async send({ text, attachment, replyTo, sendAt }) {
      // Rejects messages to a table, but not to its threads: those can be used beside a table, and have other draft ids.
      await rejectInTable(draftId);
      return sendAt
        ? api.schedule(getScheduledTarget(conversation), text, sendAt)
        : conversation.send(text, attachment, replyTo?.id);
    },
    getError: (failure, message) => getError(conversation, failure, message),
    async findArrivals() {
      await ensureConnected();
      await Promise.race([findArrivals(draftId), wait(FIND_ARRIVALS_MS)]);
    },
  };
}

/** Sends the draft, unless it is empty. See `sendField`. */
export async function sendDraft(conversation: Conversation, draftId = conversation.id): Promise<void> {
  const { text, files } = getDraft(draftId);
  if (!isBlank(text) || files.length > 0) await sendField(toConversation(conversation, draftId));
}

/**
 * Sends earlier unsent messages, then what is in the field and its tray. Each file becomes a message of its own, the first one
 * with the text. The field is free immediately: what the user types next can be sent before the files have arrived.
 */
export async function sendField(to: Destination): Promise<void> {
  const { draftId } = to;
  const { files } = getDraft(draftId);
  const ids = moveToOutbox(draftId, files);
  const [id] = ids;
  if (await isUncertain(to)) {
    const why = { state: 'unsent', error: to.getError(new Failure('unsent', UNREACHABLE_TEXT), {}) } as const;
    if (files.length > 0) await returnFilesInTray(draftId, ids, why);
    else returnMessage(draftId, id, why);
    return;
  }
  for (const one of getDraft(draftId).outbox) if (one.state === 'unsent') void post(to, one.id);
  await (files.length > 0 ? postFiles(to, ids) : post(to, id));
}

/** True if it can't be known now whether an earlier message was posted. Sending another one could change their order. */
async function isUncertain({ draftId, findArrivals: find }: Destination): Promise<boolean> {
  const hasUnknown = () => getDraft(draftId).outbox.some(({ state }) => state === 'unknown');
  if (hasUnknown()) await find();
  return hasUnknown();
}

const isInTray = (draftId: string, id: string) => findInOutbox(draftId, id)?.state === 'inTray';

/**
 * Uploads and posts the files of a batch, one after the other. If one fails, it returns to the user
 * together with those after it.
 */
async function postFiles(to: Destination, ids: readonly string[]): Promise<void> {
  const { draftId } = to;
  let unreadable: UnreadableFile | null = null;
  for (const [index, id] of ids.entries()) {
    // Stop if this message has returned with the one before it, or was discarded.
    if (!isInTray(draftId, id)) return;
    try {
      await upload(draftId, id);
    } catch (failure) {
      if (!(failure instanceof UnreadableFile))
        return returnFilesInTray(draftId, ids, getWhyUnsent(to, failure, findInOutbox(draftId, id)));
      // A file that can't be read stays in the tray until the others are posted.
      unreadable = failure;
      moveTextToNext(draftId, id, ids[index + 1]);
      continue;
    }
    const isPosted = await post(to, id);
    if (!isPosted && (await isUncertain(to)))
      return returnFilesInTray(draftId, ids, { state: 'unsent', error: NOT_SENT });
  }
  if (unreadable) await returnFilesInTray(draftId, ids, { state: 'refused', error: unreadable.message });
}

/** Moves the comment of a file to the next file. */
function moveTextToNext(draftId: string, id: string, nextId: string | undefined): void {
  const { text = '', replyTo = null } = findInOutbox(draftId, id) ?? {};
  if (!nextId) return;
  changeInOutbox(draftId, id, { text: '', replyTo: null });
  changeInOutbox(draftId, nextId, { text, replyTo });
}

/** Calls `returnMessage` for the messages whose files are still in the tray. */
async function returnFilesInTray(draftId: string, ids: readonly string[], why: WhyUnsent): Promise<void> {
  // The text of these messages can go before what the user has typed since, but not while a character is being composed.
  const mayPrepend = await canChangeText();
  // The other messages of the batch return with the first one.
  const first = ids.find(id => isInTray(draftId, id));
  if (first) returnMessage(draftId, first, { ...why, mayPrepend });
}

/** Schedules the text in the field. If that fails, the text returns to the field, and the error is returned. */
export async function sendLater(conversation: Conversation, sendAt: string): Promise<string | null> {
  const to = toConversation(conversation);
  const { draftId } = to;
  const [id] = moveToOutbox(draftId);
  changeInOutbox(draftId, id, { sendAt });
  await post(to, id);
  await to.findArrivals();
  return getDraft(draftId).error || null;
}

/** Sends something without the field's text, such as a GIF. Returns true if the server has confirmed it. */
export function sendSeparately(
  conversation: Conversation,
  message: Partial<OutboxMessage>,
): Promise<boolean> {
  const to = toConversation(conversation);
  return post(to, addToOutbox(to.draftId, message));
}

/**
 * Sends a voice message without the field's text. If the upload fails, the recording returns to the
 * draft, as other files do.
 */
export async function sendRecording(conversation: Conversation, recording: File): Promise<void> {
  const { id: draftId, kind } = conversation;
  const getVoiceError = (failure: unknown) => {
    console.error('Could not send a voice message', failure);
    const errorText = 'Could not send the voice message';
    return kind === 'channel' && isRefused(failure) ? getFailureText(failure, errorText) : errorText;
  };
  const file = createPendingFile(recording, { name: 'Voice message' });
  const id = addToOutbox(draftId, { replyTo: getDraft(draftId).replyTo, file });
  // Keeps an error about files that are still in the tray.
  changeDraft(draftId, draft => ({
    ...draft,
    replyTo: null,
    error: draft.files.length > 0 ? draft.error : '',
  }));
  try {
    await upload(draftId, id);
    void post({ ...toConversation(conversation), getError: getVoiceError }, id);
  } catch (failure) {
    returnMessage(draftId, id, { state: 'refused', error: getVoiceError(failure) });
  }
}

/** Uploads the file of a message, unless the server already has it. */
async function upload(draftId: string, id: string): Promise<void> {
  const { file } = findInOutbox(draftId, id) ?? {};
  if (!file) return;
  const showProgress = (progress: number) => changeInOutbox(draftId, id, { file: { ...file, progress } });
  const uploaded = file.upload ?? (await uploadFile<UploadResult>(file.file, showProgress));
  copyKnownSize(file.url, getMediaUrl(uploaded.url));
  changeInOutbox(draftId, id, {
    file: { ...file, upload: uploaded },
    attachment: toAttachment(file, uploaded),
  });
}

const queues = new Map<string, ReturnType<typeof createQueue>>();

function getQueue(name: string) {
  const enqueue = queues.get(name) ?? createQueue();
  queues.set(name, enqueue);
  return enqueue;
}

/**
 * Posts a message from the outbox. The message stays there until the conversation's list contains it, whatever happens to
 * the connection. Returns true if the server has confirmed it.
 */
export async function post(to: Destination, id: string): Promise<boolean> {
  const { draftId } = to;
  changeInOutbox(draftId, id, { state: 'waiting' });
  const waiting = findInOutbox(draftId, id);
  if (waiting?.file && !waiting.attachment) {
    try {
      // One upload at a time, so that the files arrive in order.
      await getQueue(`files in ${draftId}`)(() => upload(draftId, id));
    } catch (failure) {
      returnMessage(draftId, id, getWhyUnsent(to, failure, waiting));
      return false;
    }
  }
  // Start loading before it is this message's turn, so that several messages don't wait one after the other.
  const newestId = to.loadNewestId();
  // Prevents an unhandled rejection. The failure is handled below.
  newestId.catch(() => undefined);
  try {
    // While the first message waits for the list to load, the second one must not overtake it.
    const after = await getQueue(draftId)(() => newestId);
    changeInOutbox(draftId, id, { state: 'sending', after });
    const message = findInOutbox(draftId, id);
    if (!message) return true;
    await to.send(message);
    if (message.sendAt) removeFromOutbox(draftId, id);
    else changeInOutbox(draftId, id, { state: 'posted', error: '' });
    return true;
  } catch (failure) {
    const why = getWhyUnsent(to, failure, findInOutbox(draftId, id));
    if (getFailureKind(failure) === 'unknown') changeInOutbox(draftId, id, { ...why, state: 'unknown' });
    else returnMessage(draftId, id, why);
    return false;
  } finally {
    void to.findArrivals();
  }
}

const getWhyUnsent = (
  to: Destination,
  failure: unknown,
  message: Partial<OutboxMessage> = {},
): WhyUnsent => ({
  state: isRefused(failure) ? 'refused' : 'unsent',
  error: to.getError(failure, message),
});

/** Direct conversations have fixed texts for a refusal. Channels show the server's reason. */
function getError(
  { kind }: Conversation,
  failure: unknown,
  { sendAt, attachment, file }: Partial<OutboxMessage>,
): string {
  if (failure instanceof UnreadableFile) return failure.message;
  if (sendAt) return getFailureText(failure, 'Could not schedule the message.');
  if (kind === 'channel') return getFailureText(failure, attachment || file ? 'Upload failed.' : undefined);
  const what = file ? 'attachment' : attachment ? 'media' : 'message';
  console.error(`Could not send direct ${what}`, failure);
  return `Could not send the ${what}. Please try again.`;
}
