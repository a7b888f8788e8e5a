import type { ScheduledMessage, ScheduledTarget } from '#contract/people/account.ts';
import { oneAtATime, retry } from '#core/async.ts';
import { subscribeMissed } from '#core/hub/missed.ts';
import { together } from '#core/listeners.ts';
import { useChat } from '#core/messages/chat.ts';
import { chatsOfKind } from '#core/messages/chatIn.ts';
import { type ChatRef, type Conversation, type Message, NO_MESSAGES } from '#core/messages/conversation.ts';
import { useSocial } from '#core/messages/social.ts';
import { api } from '#core/requests/api.ts';
import { Failure, isRefused, UNREACHABLE } from '#core/requests/failure.ts';
import { useAuth } from '#core/session/auth.ts';
import {
  changeWords,
  draftIn,
  forgetLine,
  moveWords,
  NOT_SENT,
  useDrafts,
  type Words,
  wordsIn,
} from './drafts.ts';

/**
 * When a connection dies, nobody knows whether the server has what was being sent. So no answer settles that, but the
 * conversation itself: what stands there has arrived, and its draft lets it go.
 */

/** How the server names a conversation for messages that come later. */
export const targetOf = ({ kind, id }: ChatRef): ScheduledTarget =>
  kind === 'channel' ? { channelId: id } : { conversationId: id };

export const messagesIn = ({ kind, id }: ChatRef): readonly Message[] =>
  chatsOfKind(kind).messages[id] ?? NO_MESSAGES;

/** From this id on, all that was said there is loaded, and right. */
export function wholeFrom(chat: ChatRef): number {
  const { isCurrent, historyComplete } = chatsOfKind(chat.kind);
  if (!isCurrent(chat.id)) return Number.POSITIVE_INFINITY;
  return historyComplete[chat.id] ? 0 : (messagesIn(chat)[0]?.id ?? Number.POSITIVE_INFINITY);
}

/**
 * What is said there from now on has a higher id. While nothing of it can be loaded, the other conversations tell, since
 * ids ascend over all of a kind.
 */
function newestIdBefore(chat: ChatRef): number {
  const newest = messagesIn(chat).at(-1)?.id;
  return (
    newest ?? Math.max(0, ...Object.values(chatsOfKind(chat.kind).messages).map(list => list.at(-1)?.id ?? 0))
  );
}

/** Only who knows what was said before can tell later whether something else was. */
export async function newestBefore(conversation: Conversation): Promise<number> {
  const { messages, isComplete } = conversation.state();
  if (messages.length === 0 && !isComplete) await conversation.open();
  return newestIdBefore(conversation);
}

/** The newest message there is; where nobody can say, none that comes later is newer. */
export async function newestIn(chat: ChatRef): Promise<number> {
  const isThere = await chatsOfKind(chat.kind).loadHistory(chat.id);
  return isThere ? (messagesIn(chat).at(-1)?.id ?? 0) : Number.MAX_SAFE_INTEGER;
}

/**
 * What the user has said there since then, however much others have said meanwhile. Fails while nobody can know: what a
 * lost connection had on its way may still arrive until there is a new one.
 */
export async function ownSince({ kind, id }: ChatRef, isOlder: (message: Message) => boolean) {
  if (!useChat.getState().connected) throw new Failure('unsent', UNREACHABLE);
  return ownAmong(await chatsOfKind(kind).since(id, isOlder));
}

const ownAmong = (messages: readonly Message[]) => {
  const userId = useAuth.getState().user?.id;
  return messages.filter(({ authorId }) => authorId === userId);
};

/** As much of a message as words are recognised by. */
export type Said = Pick<Message, 'id' | 'content'> & Partial<Pick<Message, 'replyToId' | 'attachmentUrl'>>;

const isSaying = ({ id, content, replyToId, attachmentUrl }: Said, words: Words) =>
  id > words.after &&
  !words.notIn.includes(id) &&
  content === words.text &&
  // What is planned for later answers nobody.
  (replyToId ?? null) === ((!words.sendAt && words.replyTo?.id) || null) &&
  (attachmentUrl ?? null) === (words.attachment?.url ?? null);

const isPlanned = ({ content, sendAt }: ScheduledMessage, words: Words) =>
  words.sendAt !== null && content === words.text && Date.parse(sendAt) === Date.parse(words.sendAt);

/** Other windows may send what comes back to all of them. */
const mayHaveArrived = ({ place, scheduledId }: Words) =>
  place === 'sending' || place === 'posted' || place === 'unknown' || (scheduledId && place !== 'gone');

type Known = {
  /** What the user has said there, all of it from this id on. */
  readonly said: readonly Said[];
  readonly from: number;
  readonly planned?: readonly ScheduledMessage[];
};

/** Lets go the words that stand among what is known to be there. */
export function settle(draftId: string, { said, from, planned = [] }: Known): void {
  for (const { id, after } of draftIn(draftId).words.filter(mayHaveArrived)) {
    const words = wordsIn(draftId, id);
    const message = words && after >= from && said.find(one => isSaying(one, words));
    if (!words || (!message && !planned.some(one => isPlanned(one, words)))) continue;
    moveWords(draftId, id, null);
    // The same said again is another message.
    for (const other of draftIn(draftId).words)
      if (message) changeWords(draftId, other.id, { notIn: [...other.notIn, message.id] });
  }
}

/** Lets go what stands in the conversation's list by now. */
export function look(draftId: string): void {
  const { chat, words } = draftIn(draftId);
  if (chat && words.some(mayHaveArrived))
    settle(draftId, { said: ownAmong(messagesIn(chat)), from: wholeFrom(chat) });
}

/** Of what nobody can look at any more, nothing can have arrived. */
const nothingIfRefused = (failure: unknown): readonly Said[] => {
  if (isRefused(failure)) return [];
  throw failure;
};

const isOpen = ({ place }: Words) => place === 'unknown' || place === 'posted';

/**
 * Finds out what has become of words whose answer was lost, and moves each to where it belongs. `findSaid` gives what the
 * user has said since a message. Fails while nobody can know.
 */
export async function learn(draftId: string, findSaid: (after: number) => Promise<readonly Said[]>) {
  const { chat, words } = draftIn(draftId);
  const open = words.filter(isOpen);
  if (open.length === 0) return;
  const hasPlans = chat && open.some(({ sendAt }) => sendAt);
  const planned = hasPlans ? await api.scheduled(targetOf(chat)) : [];
  // What has become due since the list was made stands among the messages.
  const from = Math.min(...open.map(({ after }) => after));
  settle(draftId, { said: await findSaid(from).catch(nothingIfRefused), from, planned });
  // What was posted and is not there has been deleted since.
  for (const { id, place } of open) moveWords(draftId, id, place === 'posted' ? null : 'unsent', NOT_SENT);
}

const ASK_AGAIN_MS = 1_000;

/** Asks until all is known of what was sent there. While the connection is away, its return begins it anew. */
export const findOut = oneAtATime(draftId =>
  retry(ASK_AGAIN_MS, async () => {
    look(draftId);
    const { chat } = draftIn(draftId);
    if (!chat || !useChat.getState().connected) return true;
    return learn(draftId, after => ownSince(chat, ({ id }) => id <= after)).then(
      () => true,
      () => false,
    );
  }),
);

/** Keeps looking what has arrived, and asks for what was said while the connection was away. Gives the end. */
export function watchArrivals(): () => void {
  const forAll = (run: (draftId: string) => unknown) => () => {
    for (const draftId of Object.keys(useDrafts.getState())) run(draftId);
  };
  return together([
    useChat.subscribe(forAll(look)),
    useSocial.subscribe(forAll(look)),
    subscribeMissed(cause => {
      if (cause !== 'sleep') forAll(forgetLine)();
      forAll(findOut)();
    }),
  ]);
}
