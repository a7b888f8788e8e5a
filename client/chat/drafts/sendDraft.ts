import type { UploadResult } from '#contract/talk/media.ts';
import type { Conversation, Message } from '#core/messages/conversation.ts';
import { mediaUrl } from '#core/platform/origins.ts';
import { uploadFile } from '#core/requests/upload.ts';
import { useAuth } from '#core/session/auth.ts';
import { copyKnownSize } from '../message/attachment/pictureSizes.ts';
import { sendErrorText } from '../sendErrorText.ts';
import {
  changeDraft,
  changeFile,
  draftIn,
  joined,
  type ReturnedWords,
  removeFromDraft,
  returnWords,
  takeBack,
  withoutWords,
} from './drafts.ts';
import { outgoing, type PendingAttachment } from './tray.ts';

type Words = Pick<ReturnedWords, 'text' | 'replyTo'>;

const NO_WORDS: Words = { text: '', replyTo: null };

/**
 * Sends what is written, or every file as a message of its own, the first with the text. What is written or added
 * meanwhile waits for the next time, and what the server does not take comes back.
 */
export async function sendDraft(conversation: Conversation): Promise<void> {
  const { id } = conversation;
  const { text, replyTo, files, isSending, inField } = draftIn(id);
  const words = { text: text.trim(), replyTo };
  if (isSending || (!words.text && files.length === 0)) return;
  changeDraft(id, draft =>
    takeBack({ ...draft, text: '', replyTo: null, error: '', inField: [], isSending: files.length > 0 }),
  );
  const unsent = inField.length > 0 ? await withoutDelivered(conversation, inField, words) : words;
  if (files.length > 0) {
    const rest = await sendFiles(conversation, files, unsent);
    changeDraft(id, draft => ({ ...draft, isSending: false }));
    if (rest.text) await sendWords(conversation, rest);
  } else if (unsent.text) {
    await sendWords(conversation, unsent);
  }
}

async function sendWords(conversation: Conversation, words: Words): Promise<void> {
  const isDelivered = deliveryOf(conversation, said => isSaying(said, words));
  try {
    await conversation.send(words.text, null, words.replyTo?.id);
    isDelivered();
  } catch (failure) {
    const returned = giveBack(conversation, words, whyNot(conversation, failure, 'message'));
    if (!conversation.state().connected) {
      unsure.set(returned, isDelivered);
      forgetOnceDelivered(conversation, {
        isDelivered,
        isHere: () => holds(conversation, returned),
        forget: () => changeDraft(conversation.id, draft => withoutWords(draft, returned)),
      });
    }
  }
}

/** Gives the words that are left when nothing is wrong, because all files had arrived without them. */
async function sendFiles(
  conversation: Conversation,
  files: readonly PendingAttachment[],
  text: Words,
): Promise<Words> {
  const { id } = conversation;
  let words = text;
  for (const item of files) {
    const isThere = () => draftIn(id).files.some(({ url }) => url === item.url);
    const forget = () => removeFromDraft(id, item.url);
    let upload = item.upload;
    const isItem = ({ attachmentUrl }: Message) => attachmentUrl === upload?.url;
    if (upload) {
      // The server has had the file before, so it may have had the message too.
      await conversation.catchUp();
      const said = conversation.state().messages.find(isItem);
      if (said) {
        if (said.content === words.text) words = NO_WORDS;
        forget();
        continue;
      }
    }
    const isDelivered = deliveryOf(conversation, isItem);
    try {
      const uploaded =
        upload ??
        (await uploadFile<UploadResult>(item.file, progress => changeFile(id, item.url, { progress })));
      upload = uploaded;
      changeFile(id, item.url, { upload });
      copyKnownSize(item.url, mediaUrl(uploaded.url));
      await conversation.send(words.text, outgoing(item, uploaded), words.replyTo?.id);
    } catch (failure) {
      const error = whyNot(conversation, failure, 'attachment');
      changeDraft(id, draft => ({ ...draft, error }));
      const returned = words.text || words.replyTo ? giveBack(conversation, words, error) : null;
      if (!conversation.state().connected && upload) {
        forgetOnceDelivered(conversation, {
          isDelivered,
          isHere: isThere,
          forget() {
            forget();
            if (returned) changeDraft(id, draft => withoutWords(draft, returned));
          },
        });
      }
      return NO_WORDS;
    }
    words = NO_WORDS;
    forget();
  }
  return words;
}

/** A conversation of two has fixed texts of its own; in a channel the server says why. */
function whyNot(conversation: Conversation, failure: unknown, what: 'message' | 'attachment'): string {
  if (conversation.kind === 'channel') {
    return sendErrorText(conversation, failure, what === 'attachment' ? 'Upload failed.' : undefined);
  }
  console.error(`Could not send direct ${what}`, failure);
  return `Could not send the ${what}. Please try again.`;
}

function giveBack({ id }: Conversation, words: Words, error: string): ReturnedWords {
  const returned = { ...words, error };
  returnWords(id, returned);
  return returned;
}

const holds = ({ id }: Conversation, words: ReturnedWords) => {
  const { inField, waiting } = draftIn(id);
  return inField.includes(words) || waiting.includes(words);
};

const isSaying = ({ content, replyToId, attachmentUrl }: Message, { text, replyTo }: Words) =>
  content === text && replyToId === (replyTo?.id ?? null) && attachmentUrl === null;

/** Messages that have been recognised as one's own: the same words said twice are two messages. */
const recognised = new Set<number>();

/** Made before something is sent. Tells whether it stands in the conversation by now. */
function deliveryOf({ state }: Conversation, isIt: (message: Message) => boolean): () => boolean {
  const newestBefore = state().messages.at(-1)?.id ?? 0;
  return () => {
    const userId = useAuth.getState().user?.id;
    const message = state().messages.find(
      said => said.id > newestBefore && said.authorId === userId && !recognised.has(said.id) && isIt(said),
    );
    if (message) recognised.add(message.id);
    return message !== undefined;
  };
}

/** Words that came back when the connection died, and how to tell whether the server had them after all. */
const unsure = new WeakMap<ReturnedWords, () => boolean>();

/**
 * Sent again in the moment after a reconnect, words might stand there twice: what was said last is still being loaded.
 */
async function withoutDelivered(
  conversation: Conversation,
  returned: readonly ReturnedWords[],
  words: Words,
): Promise<Words> {
  if (!returned.some(one => unsure.has(one))) return words;
  await conversation.catchUp();
  const left = returned.filter(one => !unsure.get(one)?.());
  return left.length === returned.length ? words : { ...words, text: joined(left).trim() };
}

type Unsure = {
  isDelivered(): boolean;
  /** It has been neither sent again nor changed. */
  isHere(): boolean;
  forget(): void;
};

/**
 * When the connection dies, nobody knows whether the server had the message already. What has come back then goes again
 * when the message turns out to be there.
 */
function forgetOnceDelivered({ subscribe }: Conversation, { isDelivered, isHere, forget }: Unsure): void {
  const end = subscribe(() => {
    if (isHere() && !isDelivered()) return;
    end();
    if (isHere()) forget();
  });
}
