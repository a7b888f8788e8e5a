import type { UploadResult } from '#contract/talk/media.ts';
import type { OutgoingAttachment } from '#contract/talk/messages.ts';
import type { Conversation } from '#core/messages/conversation.ts';
import { mediaUrl } from '#core/platform/origins.ts';
import { api } from '#core/requests/api.ts';
import { failureText, fateOf, isRefused, UNREACHABLE } from '#core/requests/failure.ts';
import { uploadFile } from '#core/requests/upload.ts';
import { isBlank } from '#rules/cleanName.ts';
import { copyKnownSize } from '../message/attachment/pictureSizes.ts';
import { learnWhatArrived, newestBefore, settle, targetOf } from './arrivals.ts';
import {
  addToDraft,
  answerInDraft,
  changeDraft,
  changeFile,
  draftIn,
  fileInDraft,
  joined,
  pendingFile,
  removeFromDraft,
  returnWords,
  type SentWords,
  takeBack,
  unsentWords,
  writtenOn,
} from './drafts.ts';
import { outgoing, type PendingAttachment } from './tray.ts';

/**
 * Sends what is written, or every file as a message of its own, the first with the text. What is written or added
 * meanwhile waits for the next time, and what the server does not take comes back. A thread keeps a draft of its own.
 */
export async function sendDraft(conversation: Conversation, draftId = conversation.id): Promise<void> {
  const { text, files, uploads } = draftIn(draftId);
  if (uploads > 0 || (isBlank(text) && files.length === 0)) return;
  const sending = { conversation, draftId };
  countUploads(draftId, files.length);
  const words = await takeWords(sending, files);
  const waiting = files.filter(({ id }) => fileInDraft(draftId, id));
  if (words && waiting.length > 0) await sendFiles(sending, waiting, words);
  else if (words?.text) await post(sending, words);
  else if (words) changeFlight(draftId, [words], []);
  countUploads(draftId, -files.length);
}

/** Has the server post what is written at a later time. Gives why it does not; what was written is back then. */
export async function sendLater(conversation: Conversation, sendAt: string): Promise<string | null> {
  const draftId = conversation.id;
  const words = await takeWords({ conversation, draftId });
  if (!words) return UNREACHABLE;
  // It had arrived long ago.
  if (!words.text) {
    changeFlight(draftId, [words], []);
    return null;
  }
  const sent = { ...words, replyTo: null, after: await newestBefore(conversation), sendAt };
  changeFlight(draftId, [words], [sent]);
  try {
    await api.schedule(targetOf(conversation), sent.text, sendAt);
  } catch (failure) {
    const wasRefused = isRefused(failure);
    if (!wasRefused) await learnWhatArrived(draftId);
    if (!wasRefused && !isInFlight(draftId, sent)) return null;
    comeBack(draftId, wasRefused ? words : sent, sent);
    return failureText(failure, 'Could not schedule the message.');
  }
  changeFlight(draftId, [sent], []);
  return null;
}

/**
 * Says a line there beside what is half written. Gives whether the server has it; else it waits in the draft. Never
 * fails.
 */
export function sendLine(conversation: Conversation, text: string): Promise<boolean> {
  const { kind, id } = conversation;
  const words = unsentWords(text);
  changeDraft(id, draft => ({ ...draft, chat: { kind, id }, inFlight: [...draft.inFlight, words] }));
  return post({ conversation, draftId: id }, words);
}

type Sending = {
  readonly conversation: Conversation;
  readonly draftId: string;
};

const countUploads = (draftId: string, more: number): void =>
  changeDraft(draftId, draft => ({ ...draft, uploads: draft.uploads + more }));

export const isInFlight = (draftId: string, words: SentWords): boolean =>
  draftIn(draftId).inFlight.includes(words);

/**
 * Takes what is written out of the field and gives it, on its way. The server may have had some of it before, and must
 * not have it twice: that goes. Null when nobody can tell; then it has come back.
 */
async function takeWords(
  { conversation, draftId }: Sending,
  files: readonly PendingAttachment[] = [],
): Promise<SentWords | null> {
  const { kind, id } = conversation;
  const before = draftIn(draftId);
  const { text, replyTo, inField } = before;
  const added = writtenOn(before).trim();
  const taken = added || inField.length === 0 ? [...inField, unsentWords(added, replyTo)] : inField;
  changeDraft(draftId, draft =>
    takeBack({
      ...draft,
      chat: { kind, id },
      text: '',
      replyTo: null,
      error: '',
      inField: [],
      inFlight: [...draft.inFlight, ...taken],
    }),
  );
  let left = taken;
  if (taken.some(({ after }) => after !== null) || files.some(({ upload }) => upload)) {
    const isKnown = conversation.state().connected && (await learnWhatArrived(draftId));
    left = taken.filter(words => isInFlight(draftId, words));
    if (!isKnown) {
      for (const words of left) comeBack(draftId, { ...words, error: UNREACHABLE }, words);
      return null;
    }
  }
  const isWhole = left.length === taken.length;
  const textLeft = (isWhole ? text : joined(left)).trim();
  const words = unsentWords(textLeft, textLeft || isWhole ? replyTo : null);
  changeFlight(draftId, left, [words]);
  return words;
}

async function sendFiles(sending: Sending, files: readonly PendingAttachment[], first: SentWords) {
  const { conversation, draftId } = sending;
  let words = first;
  for (const { id, url } of files) {
    let upload = fileInDraft(draftId, id)?.upload;
    try {
      const item = fileInDraft(draftId, id);
      if (item) {
        upload ??= await uploadFile<UploadResult>(item.file, progress =>
          changeFile(draftId, id, { progress }),
        );
      }
    } catch (failure) {
      const error = whyNot(conversation, failure, 'attachment');
      changeDraft(draftId, draft => ({ ...draft, error }));
      return comeBack(draftId, { ...words, error }, words);
    }
    // Whoever has taken it out meanwhile does not want it sent.
    const item = fileInDraft(draftId, id);
    if (!item || !upload) continue;
    changeFile(draftId, id, { upload });
    copyKnownSize(url, mediaUrl(upload.url));
    if (!(await post(sending, words, outgoing(item, upload)))) return;
    removeFromDraft(draftId, id);
    words = unsentWords('');
  }
  comeBack(draftId, words, words);
}

/** Sends what the microphone has recorded, by itself. What cannot be sent waits among the files. */
export async function sendRecording(conversation: Conversation, recording: File): Promise<void> {
  const { kind, id } = conversation;
  const { replyTo } = draftIn(id);
  let item = pendingFile(recording, { name: 'Voice message' });
  changeDraft(id, draft => ({ ...draft, chat: { kind, id }, error: '' }));
  countUploads(id, 1);
  try {
    const upload = await uploadFile<UploadResult>(recording);
    item = { ...item, upload };
    const { type } = upload;
    const attachment = { ...outgoing(item, upload), type: type || recording.type };
    await conversation.send('', attachment, replyTo?.id);
    if (replyTo && draftIn(id).replyTo === replyTo) answerInDraft(id, null);
  } catch (failure) {
    console.error('Could not send a voice message', failure);
    changeDraft(id, draft => ({ ...draft, error: 'Could not send the voice message' }));
    addToDraft(id, item);
    settle(id);
  }
  countUploads(id, -1);
}

/**
 * Posts one message. Whatever becomes of the connection, its words are in flight until it is known whether the server
 * has them. Gives whether it has.
 */
async function post(
  { conversation, draftId }: Sending,
  words: SentWords,
  attachment: OutgoingAttachment | null = null,
): Promise<boolean> {
  const after = await newestBefore(conversation);
  const sent = { ...words, after, attachmentUrl: attachment?.url ?? null };
  changeFlight(draftId, [words], [sent]);
  try {
    await conversation.send(sent.text, attachment, sent.replyTo?.id);
  } catch (failure) {
    // Nothing that stands there can be these words, even if it says the same.
    const isMissing = fateOf(failure) !== 'unknown';
    if (!isMissing) settle(draftId);
    if (!isMissing && !isInFlight(draftId, sent)) return true;
    const error = whyNot(conversation, failure, attachment ? 'attachment' : 'message');
    if (attachment) changeDraft(draftId, draft => ({ ...draft, error }));
    comeBack(draftId, { ...sent, error, after: isMissing ? null : after }, sent);
    return false;
  }
  confirm(draftId, sent);
  return true;
}

/** The server has these words. They may have been seen already. */
function confirm(draftId: string, sent: SentWords): void {
  if (!isInFlight(draftId, sent)) return;
  changeFlight(draftId, [sent], []);
  changeDraft(draftId, draft => ({ ...draft, confirmed: [...draft.confirmed, sent] }));
  settle(draftId);
}

export const changeFlight = (
  draftId: string,
  gone: readonly SentWords[],
  begun: readonly SentWords[],
): void =>
  changeDraft(draftId, draft => ({
    ...draft,
    inFlight: [...draft.inFlight.filter(words => !gone.includes(words)), ...begun],
  }));

/** Ends a flight without success. */
function comeBack(draftId: string, words: SentWords, sent: SentWords): void {
  changeFlight(draftId, [sent], []);
  if (words.text || words.replyTo) returnWords(draftId, words);
}

/** A conversation of two has fixed texts of its own; in a channel the server says why. */
function whyNot(conversation: Conversation, failure: unknown, what: 'message' | 'attachment'): string {
  if (conversation.kind === 'channel') {
    return failureText(failure, what === 'attachment' ? 'Upload failed.' : undefined);
  }
  console.error(`Could not send direct ${what}`, failure);
  return `Could not send the ${what}. Please try again.`;
}
