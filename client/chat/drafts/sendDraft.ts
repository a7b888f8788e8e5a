import type { UploadResult } from '#contract/chat/media.ts';
import { inTurn, wait } from '#core/async.ts';
import { reachHub } from '#core/hub/chatHub.ts';
import type { Conversation } from '#core/messages/conversation.ts';
import { mediaUrl } from '#core/platform/origins.ts';
import { api } from '#core/requests/api.ts';
import {
  Failure,
  failureText,
  fateOf,
  isRefused,
  UNREACHABLE,
  UnreadableFile,
} from '#core/requests/failure.ts';
import { uploadFile } from '#core/requests/upload.ts';
import { isBlank } from '#rules/text/cleanName.ts';
import { refuseInTable } from '../channelTable/useChannelTable.ts';
import { copyKnownSize } from '../message/attachment/pictureSizes.ts';
import { mayChangeText } from '../writing/composing.ts';
import type { WhyUnsent } from './afterFailure.ts';
import { findOut, loadNewestId, targetOf } from './arrivals.ts';
import { changeDraft, getDraft, type Outgoing, openDraft } from './drafts.ts';
import {
  addToOutbox,
  changeInOutbox,
  findInOutbox,
  leaveField,
  removeFromOutbox,
  returnMessage,
} from './outbox.ts';
import { outgoing, pendingFile } from './tray.ts';

/** Where the text of a draft is sent. */
export type Destination = {
  readonly draftId: string;
  /** The newest message's id. */
  newest(): Promise<number>;
  send(message: Outgoing): Promise<unknown>;
  whyNot(failure: unknown, message: Partial<Outgoing>): string;
  /** Finds out whether texts with a lost answer were posted. Ends when that is known, or cannot be known now. */
  findOut(): Promise<unknown>;
};

/** What is written next waits for it. */
const KNOWN_WITHIN_MS = 15_000;

/** A thread keeps a draft of its own. */
export function toConversation(conversation: Conversation, draftId = conversation.id): Destination {
  openDraft(conversation, draftId);
  return {
    draftId,
    newest: () => loadNewestId(conversation),
    async send({ text, attachment, replyTo, sendAt }) {
      // Threads have other ids, and can be read beside a table.
      await refuseInTable(draftId);
      return sendAt
        ? api.schedule(targetOf(conversation), text, sendAt)
        : conversation.send(text, attachment, replyTo?.id);
    },
    whyNot: (failure, message) => whyNot(conversation, failure, message),
    async findOut() {
      await reachHub();
      await Promise.race([findOut(draftId), wait(KNOWN_WITHIN_MS)]);
    },
  };
}

/**
 * Sends the text, or each file as a message of its own, the first one with the text. What is typed or added meanwhile stays
 * in the field, and can be sent before they have arrived.
 */
export async function sendDraft(conversation: Conversation, draftId = conversation.id): Promise<void> {
  const { text, files } = getDraft(draftId);
  if (!isBlank(text) || files.length > 0) await sendField(toConversation(conversation, draftId));
}

/** Sends what stands in the field and its tray, after earlier unsent messages. */
export async function sendField(to: Destination): Promise<void> {
  const { draftId } = to;
  const { files } = getDraft(draftId);
  const ids = leaveField(draftId, files);
  const [id] = ids;
  if (await isUncertain(to)) {
    const why = { state: 'unsent', error: to.whyNot(new Failure('unsent', UNREACHABLE), {}) } as const;
    if (files.length > 0) await returnFiles(draftId, ids, why);
    else returnMessage(draftId, id, why);
    return;
  }
  for (const one of getDraft(draftId).outbox) if (one.state === 'unsent') void post(to, one.id);
  await (files.length > 0 ? postFiles(to, ids) : post(to, id));
}

/** Whether nobody can find out if a message with a lost answer was posted. What follows would overtake it. */
async function isUncertain({ draftId, findOut: look }: Destination): Promise<boolean> {
  const hasUnknown = () => getDraft(draftId).outbox.some(({ state }) => state === 'unknown');
  if (hasUnknown()) await look();
  return hasUnknown();
}

const isInTray = (draftId: string, id: string) => findInOutbox(draftId, id)?.state === 'uploading';

/** Posts the files of one press, one after the other. If one fails, those after it come back, too. */
async function postFiles(to: Destination, ids: readonly string[]): Promise<void> {
  const { draftId } = to;
  let unreadable: UnreadableFile | null = null;
  for (const [index, id] of ids.entries()) {
    // It came back with the one before it, or was discarded.
    if (!isInTray(draftId, id)) return;
    try {
      await upload(draftId, id);
    } catch (failure) {
      if (!(failure instanceof UnreadableFile))
        return returnFiles(draftId, ids, whyUnsent(to, failure, findInOutbox(draftId, id)));
      // It stays in the tray until the others are posted.
      unreadable = failure;
      passText(draftId, id, ids[index + 1]);
      continue;
    }
    const isPosted = await post(to, id);
    if (!isPosted && (await isUncertain(to)))
      return returnFiles(draftId, ids, { state: 'unsent', error: 'Not sent.' });
  }
  if (unreadable) await returnFiles(draftId, ids, { state: 'refused', error: unreadable.message });
}

/** Moves the text that was written beside one file to the next one. */
function passText(draftId: string, id: string, nextId: string | undefined): void {
  const { text = '', replyTo = null } = findInOutbox(draftId, id) ?? {};
  if (!nextId) return;
  changeInOutbox(draftId, id, { text: '', replyTo: null });
  changeInOutbox(draftId, nextId, { text, replyTo });
}

/** Takes back those that still stand in the tray. */
async function returnFiles(draftId: string, ids: readonly string[], why: WhyUnsent): Promise<void> {
  // Their text can go before what was typed since, but not into a character that is being composed.
  const mayJoin = await mayChangeText();
  const first = ids.find(id => isInTray(draftId, id));
  if (first) returnMessage(draftId, first, { ...why, mayJoin });
}

/** Schedules the text. Gives the error if that fails, and the text is back in the field then. */
export async function sendLater(conversation: Conversation, sendAt: string): Promise<string | null> {
  const to = toConversation(conversation);
  const { draftId } = to;
  const [id] = leaveField(draftId);
  changeInOutbox(draftId, id, { sendAt });
  await post(to, id);
  await to.findOut();
  return getDraft(draftId).error || null;
}

/** Sends something else than the field's text, which stays. Gives whether the server has it; if not, it waits in the draft. */
export function sendSeparately(conversation: Conversation, written: Partial<Outgoing>): Promise<boolean> {
  const to = toConversation(conversation);
  return post(to, addToOutbox(to.draftId, written));
}

/** Sends a voice message without the field's text. If it cannot be uploaded, it waits among the files. */
export async function sendRecording(conversation: Conversation, recording: File): Promise<void> {
  const { id: draftId, kind } = conversation;
  const whyNoVoice = (failure: unknown) => {
    console.error('Could not send a voice message', failure);
    const otherwise = 'Could not send the voice message';
    return kind === 'channel' && isRefused(failure) ? failureText(failure, otherwise) : otherwise;
  };
  const file = pendingFile(recording, { name: 'Voice message' });
  const id = addToOutbox(draftId, { replyTo: getDraft(draftId).replyTo, file });
  // Files that could not be sent go on waiting.
  changeDraft(draftId, draft => ({
    ...draft,
    replyTo: null,
    error: draft.files.length > 0 ? draft.error : '',
  }));
  try {
    await upload(draftId, id);
    void post({ ...toConversation(conversation), whyNot: whyNoVoice }, id);
  } catch (failure) {
    returnMessage(draftId, id, { state: 'refused', error: whyNoVoice(failure) });
  }
}

/** Uploads the file of a message, unless the server has it already. */
async function upload(draftId: string, id: string): Promise<void> {
  const { file } = findInOutbox(draftId, id) ?? {};
  if (!file) return;
  const showProgress = (progress: number) => changeInOutbox(draftId, id, { file: { ...file, progress } });
  const uploaded = file.upload ?? (await uploadFile<UploadResult>(file.file, showProgress));
  copyKnownSize(file.url, mediaUrl(uploaded.url));
  changeInOutbox(draftId, id, { file: { ...file, upload: uploaded }, attachment: outgoing(file, uploaded) });
}

const turns = new Map<string, ReturnType<typeof inTurn>>();

function turnOf(key: string) {
  const turn = turns.get(key) ?? inTurn();
  turns.set(key, turn);
  return turn;
}

/**
 * Posts one message. It stays in the draft until it is in the conversation's list, whatever happens to the connection. Gives
 * whether the server has confirmed it.
 */
export async function post(to: Destination, id: string): Promise<boolean> {
  const { draftId } = to;
  changeInOutbox(draftId, id, { state: 'waiting' });
  const written = findInOutbox(draftId, id);
  if (written?.file && !written.attachment) {
    try {
      // One after the other, so that they arrive in their order.
      await turnOf(`files in ${draftId}`)(() => upload(draftId, id));
    } catch (failure) {
      returnMessage(draftId, id, whyUnsent(to, failure, written));
      return false;
    }
  }
  // Asked for at once: the waits of several messages do not add up.
  const newest = to.newest();
  // Its failure is handled below, once it is this message's turn.
  newest.catch(() => undefined);
  try {
    // While the first message waits for the list to load, the second must not overtake it.
    const after = await turnOf(draftId)(() => newest);
    changeInOutbox(draftId, id, { state: 'sending', after });
    const message = findInOutbox(draftId, id);
    if (!message) return true;
    await to.send(message);
    if (message.sendAt) removeFromOutbox(draftId, id);
    else changeInOutbox(draftId, id, { state: 'posted', error: '' });
    return true;
  } catch (failure) {
    const why = whyUnsent(to, failure, findInOutbox(draftId, id));
    if (fateOf(failure) === 'unknown') changeInOutbox(draftId, id, { ...why, state: 'unknown' });
    else returnMessage(draftId, id, why);
    return false;
  } finally {
    void to.findOut();
  }
}

const whyUnsent = (to: Destination, failure: unknown, message: Partial<Outgoing> = {}): WhyUnsent => ({
  state: isRefused(failure) ? 'refused' : 'unsent',
  error: to.whyNot(failure, message),
});

/** The text for a refusal: fixed ones in direct conversations, the server's reason in channels. */
function whyNot(
  { kind }: Conversation,
  failure: unknown,
  { sendAt, attachment, file }: Partial<Outgoing>,
): string {
  if (failure instanceof UnreadableFile) return failure.message;
  if (sendAt) return failureText(failure, 'Could not schedule the message.');
  if (kind === 'channel') return failureText(failure, attachment || file ? 'Upload failed.' : undefined);
  const what = file ? 'attachment' : attachment ? 'media' : 'message';
  console.error(`Could not send direct ${what}`, failure);
  return `Could not send the ${what}. Please try again.`;
}
