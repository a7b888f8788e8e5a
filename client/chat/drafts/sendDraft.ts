import type { UploadResult } from '#contract/chat/media.ts';
import { inTurn, wait } from '#core/async.ts';
import { reachHub } from '#core/hub/chatHub.ts';
import type { Conversation } from '#core/messages/conversation.ts';
import { mediaUrl } from '#core/platform/origins.ts';
import { api } from '#core/requests/api.ts';
import { Failure, type Fate, failureText, fateOf, isRefused, UNREACHABLE } from '#core/requests/failure.ts';
import { uploadFile } from '#core/requests/upload.ts';
import { isBlank } from '#rules/text/cleanName.ts';
import { copyKnownSize } from '../message/attachment/pictureSizes.ts';
import { findOut, newestBefore, targetOf } from './arrivals.ts';
import { changeDraft, draftIn, openDraft, type Words, waitingIn } from './drafts.ts';
import { addToDraft, answerInDraft, changeFile, fileInDraft } from './field.ts';
import { tellUnsent } from './tellUnsent.ts';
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
    send: ({ text, attachment, replyTo, sendAt }) =>
      sendAt
        ? api.schedule(targetOf(conversation), text, sendAt)
        : conversation.send(text, attachment, replyTo?.id),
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
    if (files.length > 0) await leaveInTray(draftId, id, 'unsent', error);
    else moveWords(draftId, id, 'unsent', error);
    return false;
  }
  for (const words of draftIn(draftId).words) if (words.state === 'unsent') void post(to, words.id);
  return files.length > 0 ? sendFiles(to, files, id) : post(to, id);
}

/** Files were not sent: they stay in the tray, and their comment with them. */
async function leaveInTray(draftId: string, id: string, state: Fate, error: string): Promise<void> {
  await returnComment(draftId, id);
  moveWords(draftId, id, state, error);
  changeDraft(draftId, draft => ({ ...draft, error, isLineError: state === 'unsent' }));
}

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
  const { id, kind } = conversation;
  const { replyTo } = draftIn(id);
  const item = pendingFile(recording, { name: 'Voice message' });
  const whyNoVoice = (failure: unknown) => {
    console.error('Could not send a voice message', failure);
    const otherwise = 'Could not send the voice message';
    return kind === 'channel' && isRefused(failure) ? failureText(failure, otherwise) : otherwise;
  };
  // Files that could not be sent go on waiting.
  changeDraft(id, draft => ({ ...draft, error: draft.files.length > 0 ? draft.error : '' }));
  const end = beginUploads(id, [item]);
  try {
    const upload = await uploadFile<UploadResult>(recording);
    if (draftIn(id).replyTo === replyTo) answerInDraft(id, null);
    const attachment = { ...outgoing(item, upload), type: upload.type || recording.type };
    const to = { ...toConversation(conversation), whyNot: whyNoVoice };
    void post(to, addWords(id, { replyTo, attachment, file: { ...item, upload } }));
  } catch (failure) {
    const error = whyNoVoice(failure);
    addToDraft(id, item);
    changeDraft(id, draft => ({ ...draft, error, isLineError: false }));
    tellUnsent(id);
  }
  end();
}

/** Gives the function that ends it. */
function beginUploads(draftId: string, files: readonly PendingAttachment[]): () => void {
  const ids = files.map(({ id }) => id);
  changeDraft(draftId, draft => ({ ...draft, uploads: [...draft.uploads, ...ids] }));
  return () =>
    changeDraft(draftId, draft => ({ ...draft, uploads: draft.uploads.filter(id => !ids.includes(id)) }));
}

const CHOOSE_AGAIN = 'This file cannot be read any more. Please choose it again.';

/** Not after it was changed on the disk, nor if it is a folder. For the browser, that is a request without an answer. */
const canBeRead = (file: File): Promise<boolean> =>
  file
    .slice(0, 1)
    .arrayBuffer()
    .then(
      () => true,
      () => false,
    );

async function sendFiles(
  to: Destination,
  files: readonly PendingAttachment[],
  firstId: string,
): Promise<boolean> {
  const { draftId } = to;
  let wordsId: string | null = firstId;
  let isAllRead = true;
  for (const { id, url } of files) {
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
      copyKnownSize(url, mediaUrl(upload.url));
      changeWords(draftId, wordsId, { attachment: outgoing(item, upload), file: { ...item, upload } });
    } catch (failure) {
      if (!(await canBeRead(before.file))) {
        // It stays, and the text goes with the next one.
        isAllRead = false;
        continue;
      }
      const state = isRefused(failure) ? 'refused' : 'unsent';
      await leaveInTray(draftId, wordsId, state, to.whyNot(failure, { file: before }));
      return false;
    }
    // The server has it: from here on it is kept with its text.
    changeDraft(draftId, ({ files, uploads, ...draft }) => ({
      ...draft,
      files: files.filter(one => one.id !== id),
      uploads: uploads.filter(one => one !== id),
    }));
    if (!(await post(to, wordsId)) && !(await hasArrived(to, wordsId, id))) {
      if (files.some(one => fileInDraft(draftId, one.id))) {
        changeDraft(draftId, draft => ({ ...draft, error: draft.error || 'Not sent.' }));
        tellUnsent(draftId);
      }
      return false;
    }
    wordsId = null;
  }
  if (isAllRead) {
    if (wordsId) moveWords(draftId, wordsId, 'unsent');
    return true;
  }
  await leaveInTray(draftId, wordsId ?? '', 'refused', CHOOSE_AGAIN);
  tellUnsent(draftId);
  return false;
}

/** Whether a file is posted although its answer was lost. One that is not goes back into the tray, or stands above the field. */
async function hasArrived(to: Destination, id: string, fileId: string): Promise<boolean> {
  if (wordsIn(to.draftId, id)?.state === 'unknown') await to.findOut();
  return !wordsIn(to.draftId, id) && !fileInDraft(to.draftId, fileId);
}

/** By draft: while the first message waits for the list to load, the second must not overtake it. */
const turns = new Map<string, ReturnType<typeof inTurn>>();

/**
 * Posts one message. Its text stays in the draft until it is in the conversation's list, whatever happens to the
 * connection. Gives whether the server has confirmed it.
 */
export async function post(to: Destination, id: string): Promise<boolean> {
  const { draftId } = to;
  changeWords(draftId, id, { state: 'waiting' });
  const turn = turns.get(draftId) ?? inTurn();
  turns.set(draftId, turn);
  // Asked for at once: the waits of several messages do not add up.
  const newest = to.newest();
  const after = await turn(() => newest);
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
  if (sendAt) return failureText(failure, 'Could not schedule the message.');
  if (kind === 'channel') return failureText(failure, attachment || file ? 'Upload failed.' : undefined);
  const what = file ? 'attachment' : attachment ? 'media' : 'message';
  console.error(`Could not send direct ${what}`, failure);
  return `Could not send the ${what}. Please try again.`;
}
