import type { UploadResult } from '#contract/talk/media.ts';
import type { OutgoingAttachment } from '#contract/talk/messages.ts';
import { isUnreachable, UNREACHABLE } from '#core/errorText.ts';
import type { Conversation } from '#core/messages/conversation.ts';
import { mediaUrl } from '#core/platform/origins.ts';
import { uploadFile } from '#core/requests/upload.ts';
import { copyKnownSize } from '../message/attachment/pictureSizes.ts';
import { sendErrorText } from '../sendErrorText.ts';
import { settle } from './arrivals.ts';
import {
  type Answered,
  addToDraft,
  answerInDraft,
  changeDraft,
  changeFile,
  type Draft,
  draftIn,
  fileInDraft,
  joined,
  pendingFile,
  removeFromDraft,
  returnWords,
  type SentWords,
  takeBack,
  writtenOn,
} from './drafts.ts';
import { outgoing, type PendingAttachment } from './tray.ts';

const unsent = (text: string, replyTo: Answered | null): SentWords => ({
  text,
  replyTo,
  attachmentUrl: null,
  after: null,
  error: '',
});

/**
 * Sends what is written, or every file as a message of its own, the first with the text. What is written or added
 * meanwhile waits for the next time, and what the server does not take comes back. A thread keeps a draft of its own.
 */
export async function sendDraft(conversation: Conversation, draftId = conversation.id): Promise<void> {
  const { kind, id } = conversation;
  const before = draftIn(draftId);
  const { text, replyTo, files, uploads, inField } = before;
  if (uploads > 0 || (!text.trim() && files.length === 0)) return;
  const taken = [...inField, unsent(writtenOn(before).trim(), replyTo)];
  const withFiles = files.length > 0 ? 1 : 0;
  changeDraft(draftId, draft =>
    takeBack({
      ...draft,
      chat: { kind, id },
      text: '',
      replyTo: null,
      error: '',
      inField: [],
      inFlight: [...draft.inFlight, ...taken],
      uploads: draft.uploads + withFiles,
    }),
  );
  try {
    await sendTaken({ conversation, draftId }, taken, before);
  } finally {
    changeDraft(draftId, draft => ({ ...draft, uploads: draft.uploads - withFiles }));
  }
}

/**
 * Says a line there beside what is half written. Gives whether the server has it; else it waits in the draft. Never
 * fails.
 */
export async function sendLine(conversation: Conversation, text: string): Promise<boolean> {
  const { kind, id } = conversation;
  const words = unsent(text, null);
  changeDraft(id, draft => ({ ...draft, chat: { kind, id }, inFlight: [...draft.inFlight, words] }));
  await conversation.open();
  const { messages, isComplete } = conversation.state();
  if (messages.length > 0 || isComplete) return post({ conversation, draftId: id }, words);
  // Without what was said before, nobody could tell later whether the server had it.
  comeBack(id, { ...words, error: UNREACHABLE }, words);
  return false;
}

type Sending = {
  readonly conversation: Conversation;
  readonly draftId: string;
};

async function sendTaken(sending: Sending, taken: readonly SentWords[], { text, replyTo, files }: Draft) {
  const { conversation, draftId } = sending;
  const stillInFlight = () => taken.filter(words => draftIn(draftId).inFlight.includes(words));
  // The server may have had some of it before, and must not have it twice.
  if (taken.some(({ after }) => after !== null) || files.some(({ upload }) => upload)) {
    const isKnown = conversation.state().connected && (await conversation.catchUp());
    settle(draftId);
    if (!isKnown) {
      for (const words of stillInFlight()) comeBack(draftId, { ...words, error: UNREACHABLE }, words);
      return;
    }
  }
  const left = stillInFlight();
  const unsentText = left.length < taken.length ? joined(left) : text;
  const words = unsent(unsentText.trim(), left.length > 0 ? replyTo : null);
  changeFlight(draftId, left, [words]);
  const waiting = files.filter(({ id }) => fileInDraft(draftId, id));
  if (waiting.length > 0) await sendFiles(sending, waiting, words);
  else if (words.text) await post(sending, words);
  else changeFlight(draftId, [words], []);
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
    words = unsent('', null);
  }
  comeBack(draftId, words, words);
}

/** Sends what the microphone has recorded, by itself. What cannot be sent waits among the files. */
export async function sendRecording(conversation: Conversation, recording: File): Promise<void> {
  const { kind, id } = conversation;
  const { replyTo } = draftIn(id);
  let item = pendingFile(recording, { name: 'Voice message' });
  const countUploads = (more: 1 | -1) =>
    changeDraft(id, draft => ({ ...draft, uploads: draft.uploads + more }));
  changeDraft(id, draft => ({ ...draft, chat: { kind, id }, error: '' }));
  countUploads(1);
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
  countUploads(-1);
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
  const { messages, isComplete } = conversation.state();
  // Only who knows what was said before can tell later whether this was.
  if (messages.length === 0 && !isComplete) await conversation.open();
  const after = conversation.state().messages.at(-1)?.id ?? 0;
  const sent = { ...words, after, attachmentUrl: attachment?.url ?? null };
  changeFlight(draftId, [words], [sent]);
  try {
    await conversation.send(sent.text, attachment, sent.replyTo?.id);
  } catch (failure) {
    const wasRefused = conversation.state().connected && !isUnreachable(failure);
    settle(draftId);
    if (!wasRefused && !draftIn(draftId).inFlight.includes(sent)) return true;
    const error = whyNot(conversation, failure, attachment ? 'attachment' : 'message');
    if (attachment) changeDraft(draftId, draft => ({ ...draft, error }));
    comeBack(draftId, { ...sent, error, after: wasRefused ? null : after }, sent);
    return false;
  }
  changeFlight(draftId, [sent], []);
  return true;
}

const changeFlight = (draftId: string, gone: readonly SentWords[], begun: readonly SentWords[]): void =>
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
    return sendErrorText(conversation, failure, what === 'attachment' ? 'Upload failed.' : undefined);
  }
  console.error(`Could not send direct ${what}`, failure);
  return `Could not send the ${what}. Please try again.`;
}
