import type { ScheduledMessage, ScheduledTarget } from '#contract/people/account.ts';
import { oneAtATime, retry } from '#core/async.ts';
import { subscribeMissed } from '#core/hub/missed.ts';
import { together } from '#core/listeners.ts';
import { useChat } from '#core/messages/chat.ts';
import { type ChatRef, type Conversation, type Message, NO_MESSAGES } from '#core/messages/conversation.ts';
import { useSocial } from '#core/messages/social.ts';
import { api } from '#core/requests/api.ts';
import { useAuth } from '#core/session/auth.ts';
import {
  changeDraft,
  type Draft,
  draftIn,
  joined,
  type SentWords,
  takeBack,
  useDrafts,
  writtenOn,
} from './drafts.ts';

/**
 * When a connection dies, nobody knows whether the server has what was being sent. So no answer settles that, but the
 * conversation itself: what stands there has arrived, and its draft lets it go.
 */

/** How the server names a conversation for messages that come later. */
export const targetOf = ({ kind, id }: ChatRef): ScheduledTarget =>
  kind === 'channel' ? { channelId: id } : { conversationId: id };

export const messagesIn = ({ kind, id }: ChatRef): readonly Message[] =>
  (kind === 'channel' ? useChat.getState().messages[id] : useSocial.getState().dmMessages[id]) ?? NO_MESSAGES;

/**
 * What is said there from now on has a higher id. While nothing of it can be loaded, the other conversations tell, since
 * ids ascend over all of a kind.
 */
function newestIdBefore(chat: ChatRef): number {
  const lists = chat.kind === 'channel' ? useChat.getState().messages : useSocial.getState().dmMessages;
  const newest = messagesIn(chat).at(-1)?.id;
  return newest ?? Math.max(0, ...Object.values(lists).map(list => list.at(-1)?.id ?? 0));
}

/** Only who knows what was said before can tell later whether something else was. */
export async function newestBefore(conversation: Conversation): Promise<number> {
  const { messages, isComplete } = conversation.state();
  if (messages.length === 0 && !isComplete) await conversation.open();
  return newestIdBefore(conversation);
}

/** Gives whether all that was said there is known. */
export const catchUpIn = ({ kind, id }: ChatRef): Promise<boolean> =>
  kind === 'channel' ? useChat.getState().catchUp(id) : useSocial.getState().catchUpDm(id);

const isSaying = (
  { id, content, replyToId, attachmentUrl }: Message,
  { after, text, replyTo, attachmentUrl: fileUrl }: SentWords,
) =>
  after !== null &&
  id > after &&
  content === text &&
  replyToId === (replyTo?.id ?? null) &&
  attachmentUrl === fileUrl;

const isPlanned = ({ content, sendAt }: ScheduledMessage, words: SentWords) =>
  words.sendAt !== null && content === words.text && Date.parse(sendAt) === Date.parse(words.sendAt);

/** The draft without what stands among the messages that its writer has posted, or planned for later. */
function withoutArrived(
  draft: Draft,
  posted: readonly Message[],
  planned: readonly ScheduledMessage[] = [],
): Draft {
  const { inFlight, confirmed, inField, waiting, files } = draft;
  const recognised = new Set(draft.recognised);
  const isLeft = (words: SentWords) => {
    const message = posted.find(one => !recognised.has(one.id) && isSaying(one, words));
    if (message) recognised.add(message.id);
    return !message && !planned.some(one => isPlanned(one, words));
  };
  const isOfFile = (one: Message) => files.some(({ upload }) => upload && upload.url === one.attachmentUrl);
  const withFiles = posted.filter(isOfFile);
  const left = {
    // They were sent first, mostly, and certainly stand there.
    confirmed: confirmed.filter(isLeft),
    inFlight: inFlight.filter(isLeft),
    inField: inField.filter(isLeft),
    waiting: waiting.filter(isLeft),
    files: files.filter(({ upload }) => !upload || withFiles.every(one => one.attachmentUrl !== upload.url)),
  };
  const isFieldChanged = left.inField.length < inField.length;
  const isLighter =
    isFieldChanged || left.waiting.length < waiting.length || left.files.length < files.length;
  const isQuieter = left.inFlight.length < inFlight.length || left.confirmed.length < confirmed.length;
  if (!isLighter && !isQuieter) return draft;
  const text = (joined(left.inField) + writtenOn(draft)).trimStart();
  const open = [...left.inFlight, ...left.inField, ...left.waiting];
  // A voice message has no words, but whom it answers stands above the field.
  const hasAnswered = withFiles.some(
    ({ replyToId }) => replyToId !== null && replyToId === draft.replyTo?.id,
  );
  return takeBack({
    ...draft,
    ...left,
    ...(hasAnswered && { replyTo: null }),
    recognised: [...recognised].filter(id => open.some(({ after }) => after !== null && id > after)),
    // Nothing is wrong with what has arrived.
    ...(isLighter && { error: '' }),
    ...(isFieldChanged && { text, replyTo: text && !hasAnswered ? draft.replyTo : null }),
  });
}

/** Something may have arrived. */
const isOpen = ({ inFlight, confirmed, inField, waiting, files }: Draft): boolean =>
  [...inFlight, ...confirmed, ...inField, ...waiting].some(({ after }) => after !== null) ||
  files.some(({ upload }) => upload);

/** Lets go what stands in the conversation by now. */
export function settle(draftId: string, planned?: readonly ScheduledMessage[]): void {
  const draft = draftIn(draftId);
  if (!draft.chat || !isOpen(draft)) return;
  const userId = useAuth.getState().user?.id;
  const posted = messagesIn(draft.chat).filter(({ authorId }) => authorId === userId);
  const left = withoutArrived(draft, posted, planned);
  if (left === draft) return;
  for (const { id, url } of draft.files) {
    if (!left.files.some(file => file.id === id)) URL.revokeObjectURL(url);
  }
  changeDraft(draftId, () => left);
}

/** Asks for all that was said, and lets go what has arrived. Gives whether it could be asked for. */
export async function learnWhatArrived(draftId: string): Promise<boolean> {
  const { chat, inFlight, confirmed, inField, waiting } = draftIn(draftId);
  if (!chat) return true;
  const hasPlans = [...inFlight, ...inField, ...waiting].some(({ sendAt }) => sendAt);
  const planned = hasPlans ? await api.scheduled(targetOf(chat)).catch(() => null) : [];
  // What has become due since the list was made stands among the messages.
  const isKnown = planned !== null && (await catchUpIn(chat));
  settle(draftId, planned ?? []);
  // What was confirmed before that and is not in sight has been deleted since.
  if (isKnown && confirmed.length > 0) {
    changeDraft(draftId, draft => ({
      ...draft,
      confirmed: draft.confirmed.filter(words => !confirmed.includes(words)),
    }));
  }
  return isKnown;
}

const ASK_AGAIN_MS = 1_000;

/** Keeps looking what has arrived, and asks for what was said while the connection was away. Gives the end. */
export function watchArrivals(): () => void {
  let isOver = false;
  const ask = oneAtATime(draftId =>
    retry(ASK_AGAIN_MS, async () => isOver || !isOpen(draftIn(draftId)) || learnWhatArrived(draftId)),
  );
  const forAll = (run: (draftId: string) => unknown) => () => {
    for (const draftId of Object.keys(useDrafts.getState())) run(draftId);
  };
  return together([
    useChat.subscribe(forAll(settle)),
    useSocial.subscribe(forAll(settle)),
    subscribeMissed(forAll(ask)),
    () => {
      isOver = true;
    },
  ]);
}
