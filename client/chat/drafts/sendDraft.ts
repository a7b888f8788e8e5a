import type { UploadResult } from '#contract/chat/media.ts';
import { inTurn, wait } from '#core/async.ts';
import { reachHub } from '#core/hub/chatHub.ts';
import type { Conversation } from '#core/messages/conversation.ts';
import { mediaUrl } from '#core/platform/origins.ts';
import { api } from '#core/requests/api.ts';
import {
  Failure,
  type Fate,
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
import { findOut, newestBefore, targetOf } from './arrivals.ts';
import { changeDraft, draftIn, openDraft, type Words, waitingIn } from './drafts.ts';
import { changeFile, fileInDraft } from './field.ts';
import { outgoing, type PendingAttachment, pendingFile } from './tray.ts';
import { addWords, changeWords, leaveField, moveWords, returnComment, wordsIn } from './words.ts';

/** Where the text of a draft is sent. */
export type Destination = {
  readonly draftId: string;
  /** The newest message's id. */
  newest(): Promise<number>;
  send(words: Words): Promise<unknown>;
  whyNot(failure: unknown, words: Partial<Words>): string;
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
    newest: () => newestBefore(conversation),
    async send({ text, attachment, replyTo, sendAt }) {
      // Threads have other ids, and can be read beside a table.
      await refuseInTable(draftId);
      return sendAt
        ? api.schedule(targetOf(conversation), text, sendAt)
        : conversation.send(text, attachment, replyTo?.id);
    },
    whyNot: (failure, words) => whyNot(conversation, failure, words),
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
  const draft = draftIn(draftId);
  const files = waitingIn(draft);
  if (isBlank(draft.text) && files.length === 0) return;
  const to = toConversation(conversation, draftId);
  const end = beginUploads(draftId, files);
  await sendField(to, files);
  end();
}

/** Sends the text of the field with its files, after earlier unsent ones. Gives whether the server has confirmed it. */
export async function sendField(to: Destination, files: readonly PendingAttachment[] = []): Promise<boolean> {
  const { draftId } = to;
  const hasUnknown = () => draftIn(draftId).words.some(({ state }) => state === 'unknown');
  const id = leaveField(draftId);
  // To keep the order, first find out whether texts with a lost answer were posted.
  if (hasUnknown()) await to.findOut();
  if (hasUnknown()) {
    const error = to.whyNot(new Failure('unsent', UNREACHABLE), {});
    if (files.length > 0) await returnFiles(draftId, files, { id, state: 'unsent', error });
    else moveWords(draftId, id, 'unsent', error);
    return false;
  }
  for (const words of draftIn(draftId).words) if (words.state === 'unsent') void post(to, words.id);
  return files.length > 0 ? sendFiles(to, files, id) : post(to, id);
}

/**
 * Files were not sent: they stay in the tray, with their comment in the field. Where that no longer fits in, the next message
 * would take them along, and may answer something else. So all of them wait above it.
 */
async function returnFiles(
  draftId: string,
  files: readonly PendingAttachment[],
  { id, state, error }: Pick<Words, 'id' | 'error'> & { readonly state: Fate },
): Promise<void> {
  const isJoined = await returnComment(draftId, id);
  const [first, ...others] = files.flatMap(one => fileInDraft(draftId, one.id) ?? []);
  const takeAlong = (file: PendingAttachment, wordsId: string) => {
    leaveTray(draftId, file.id);
    changeWords(draftId, wordsId, { file });
  };
  if (first && !isJoined) takeAlong(first, id);
  moveWords(draftId, id, state, error);
  if (wordsIn(draftId, id)) for (const file of others) takeAlong(file, addWords(draftId, { state, error }));
  else changeDraft(draftId, draft => ({ ...draft, error, isLineError: state === 'unsent' }));
}

/** The file goes on with its text. */
const leaveTray = (draftId: string, fileId: string): void =>
  changeDraft(draftId, ({ files, uploads, ...draft }) => ({
    ...draft,
    files: files.filter(({ id }) => id !== fileId),
    uploads: uploads.filter(id => id !== fileId),
  }));

/** Schedules the text. Gives the error if that fails, and the text is back in the field then. */
export async function sendLater(conversation: Conversation, sendAt: string): Promise<string | null> {
  const to = toConversation(conversation);
  const { draftId } = to;
  const id = leaveField(draftId);
  changeWords(draftId, id, { sendAt });
  await post(to, id);
  await to.findOut();
  return draftIn(draftId).error || null;
}

/** Sends something else than the field's text, which stays. Gives whether the server has it; if not, it waits in the draft. */
export function sendBeside(conversation: Conversation, written: Partial<Words>): Promise<boolean> {
  const to = toConversation(conversation);
  return post(to, addWords(to.draftId, written));
}

/** Sends a voice message without the field's text. If it cannot be uploaded, it waits among the files. */
export async function sendRecording(conversation: Conversation, recording: File): Promise<void> {
  const { id: draftId, kind } = conversation;
  const item = pendingFile(recording, { name: 'Voice message' });
  const whyNoVoice = (failure: unknown) => {
    console.error('Could not send a voice message', failure);
    const otherwise = 'Could not send the voice message';
    return kind === 'channel' && isRefused(failure) ? failureText(failure, otherwise) : otherwise;
  };
  const id = addWords(draftId, { replyTo: draftIn(draftId).replyTo, file: item });
  // Files that could not be sent go on waiting.
  changeDraft(draftId, draft => ({
    ...draft,
    replyTo: null,
    error: draft.files.length > 0 ? draft.error : '',
  }));
  const end = beginUploads(draftId, [item]);
  try {
    const upload = await uploadFile<UploadResult>(recording).finally(end);
    attach(draftId, id, { ...item, upload });
    void post({ ...toConversation(conversation), whyNot: whyNoVoice }, id);
  } catch (failure) {
    moveWords(draftId, id, 'refused', whyNoVoice(failure));
  }
}

/** Gives the function that ends it. */
function beginUploads(draftId: string, files: readonly PendingAttachment[]): () => void {
  const ids = files.map(({ id }) => id);
  changeDraft(draftId, draft => ({ ...draft, uploads: [...draft.uploads, ...ids] }));
  return () =>
    changeDraft(draftId, draft => ({ ...draft, uploads: draft.uploads.filter(id => !ids.includes(id)) }));
}

async function sendFiles(
  to: Destination,
  files: readonly PendingAttachment[],
  firstId: string,
): Promise<boolean> {
  const { draftId } = to;
  let wordsId: string | null = firstId;
  let unreadable: UnreadableFile | null = null;
  for (const { id } of files) {
    // A file that was taken out meanwhile is not sent.
    const before = fileInDraft(draftId, id);
    if (!before) continue;
    wordsId ??= addWords(draftId, {});
    try {
      const upload =
        before.upload ??
        (await uploadFile<UploadResult>(before.file, progress => changeFile(draftId, id, { progress })));
      const item = fileInDraft(draftId, id);
      if (!item) continue;
      attach(draftId, wordsId, { ...item, upload });
    } catch (failure) {
      if (failure instanceof UnreadableFile) {
        // It stays, and the text goes with the next one.
        unreadable = failure;
        continue;
      }
      const state = isRefused(failure) ? 'refused' : 'unsent';
      const error = to.whyNot(failure, { file: before });
      await returnFiles(draftId, files, { id: wordsId, state, error });
      return false;
    }
    // The server has it: from here on it is kept with its text.
    leaveTray(draftId, id);
    if (!(await post(to, wordsId)) && !(await hasArrived(to, wordsId, id))) {
      // Nor do the others go on by themselves when it was refused.
      const state = wordsIn(draftId, wordsId)?.state === 'refused' ? 'refused' : 'unsent';
      // If it is back in the tray, the others wait there with it.
      if (!fileInDraft(draftId, id) && files.some(one => fileInDraft(draftId, one.id)))
        await returnFiles(draftId, files, { id: addWords(draftId, {}), state, error: 'Not sent.' });
      return false;
    }
    wordsId = null;
  }
  if (unreadable) {
    const { message: error } = unreadable;
    await returnFiles(draftId, files, { id: wordsId ?? addWords(draftId, {}), state: 'refused', error });
  } else if (wordsId) moveWords(draftId, wordsId, 'unsent');
  return !unreadable;
}

function attach(draftId: string, id: string, file: PendingAttachment & { readonly upload: UploadResult }) {
  copyKnownSize(file.url, mediaUrl(file.upload.url));
  changeWords(draftId, id, { attachment: outgoing(file, file.upload), file });
}

/** Whether a file is posted although its answer was lost. One that is not goes back into the tray, or stands above the field. */
async function hasArrived(to: Destination, id: string, fileId: string): Promise<boolean> {
  if (wordsIn(to.draftId, id)?.state === 'unknown') await to.findOut();
  return !wordsIn(to.draftId, id) && !fileInDraft(to.draftId, fileId);
}

/** Uploads a file that waits above the field. Gives whether the server has it now. */
async function uploadAgain(to: Destination, id: string, file: PendingAttachment): Promise<boolean> {
  const { draftId } = to;
  const end = beginUploads(draftId, [file]);
  try {
    attach(draftId, id, { ...file, upload: file.upload ?? (await uploadFile<UploadResult>(file.file)) });
    return true;
  } catch (failure) {
    moveWords(draftId, id, isRefused(failure) ? 'refused' : 'unsent', to.whyNot(failure, { file }));
    return false;
  } finally {
    end();
  }
}

const turns = new Map<string, ReturnType<typeof inTurn>>();

function turnOf(key: string) {
  const turn = turns.get(key) ?? inTurn();
  turns.set(key, turn);
  return turn;
}

/**
 * Posts one message. Its text stays in the draft until it is in the conversation's list, whatever happens to the
 * connection. Gives whether the server has confirmed it.
 */
export async function post(to: Destination, id: string): Promise<boolean> {
  const { draftId } = to;
  changeWords(draftId, id, { state: 'waiting' });
  const { file, attachment } = wordsIn(draftId, id) ?? {};
  if (file && !attachment) {
    // One after the other, so that they arrive in their order.
    const isThere = await turnOf(`files in ${draftId}`)(() => uploadAgain(to, id, file));
    if (!isThere) return false;
  }
  // Asked for at once: the waits of several messages do not add up.
  const newest = to.newest();
  // While the first message waits for the list to load, the second must not overtake it.
  const after = await turnOf(draftId)(() => newest);
  changeWords(draftId, id, { state: 'sending', after });
  const words = wordsIn(draftId, id);
  if (!words) return true;
  try {
    await to.send(words);
    moveWords(draftId, id, words.sendAt ? null : 'posted');
    return true;
  } catch (failure) {
    moveWords(draftId, id, fateOf(failure), to.whyNot(failure, words));
    return false;
  } finally {
    void to.findOut();
  }
}

/** The text for a refusal: fixed ones in direct conversations, the server's reason in channels. */
function whyNot(
  { kind }: Conversation,
  failure: unknown,
  { sendAt, attachment, file }: Partial<Words>,
): string {
  if (failure instanceof UnreadableFile) return failure.message;
  if (sendAt) return failureText(failure, 'Could not schedule the message.');
  if (kind === 'channel') return failureText(failure, attachment || file ? 'Upload failed.' : undefined);
  const what = file ? 'attachment' : attachment ? 'media' : 'message';
  console.error(`Could not send direct ${what}`, failure);
  return `Could not send the ${what}. Please try again.`;
}
