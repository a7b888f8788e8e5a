import type { ScheduledMessage, ScheduledTarget } from '#contract/people/account.ts';
import { ignoreFailure, oneAtATime } from '#core/async.ts';
import { subscribeMissed } from '#core/hub/missed.ts';
import { untilKnown } from '#core/hub/untilAnswered.ts';
import { together } from '#core/listeners.ts';
import { useChat } from '#core/messages/chat.ts';
import { chatsOfKind } from '#core/messages/chatIn.ts';
import { type ChatRef, type Conversation, type Message, NO_MESSAGES } from '#core/messages/conversation.ts';
import { useSocial } from '#core/messages/social.ts';
import { api } from '#core/requests/api.ts';
import { Failure, isRefused, UNREACHABLE } from '#core/requests/failure.ts';
import { useAuth } from '#core/session/auth.ts';
import { forAllDrafts, getDraft, type Outgoing } from './drafts.ts';
import {
  changeInOutbox,
  findInOutbox,
  forgetConnectionErrors,
  NOT_SENT,
  removeFromOutbox,
  returnMessage,
} from './outbox.ts';

/**
 * When a connection dies, the answer to a message that was being sent is lost. Whether it was posted is decided by the
 * conversation instead: text that is found there has arrived, and is removed from the draft.
 */

/** How the server names the conversation of a scheduled message. */
export const targetOf = ({ kind, id }: ChatRef): ScheduledTarget =>
  kind === 'channel' ? { channelId: id } : { conversationId: id };

export const getLoadedMessages = ({ kind, id }: ChatRef): readonly Message[] =>
  chatsOfKind(kind).messages[id] ?? NO_MESSAGES;

/** From this message id on, the loaded list is complete and up to date. */
export function getCompleteFrom(chat: ChatRef): number {
  const { isCurrent, historyComplete } = chatsOfKind(chat.kind);
  if (!isCurrent(chat.id)) return Number.POSITIVE_INFINITY;
  return historyComplete[chat.id] ? 0 : (getLoadedMessages(chat)[0]?.id ?? Number.POSITIVE_INFINITY);
}

/**
 * New messages have a higher id than this. If the conversation's own list is not loaded, the newest id of all others of its
 * kind will do: ids ascend over all of them.
 */
function newestIdBefore(chat: ChatRef): number {
  const newest = getLoadedMessages(chat).at(-1)?.id;
  return (
    newest ?? Math.max(0, ...Object.values(chatsOfKind(chat.kind).messages).map(list => list.at(-1)?.id ?? 0))
  );
}

/**
 * To be asked before sending: later it tells new messages from older ones. Fails if the list cannot be loaded: an older
 * message with the same words would count as the new one.
 */
export async function loadNewestId(conversation: Conversation): Promise<number> {
  const { messages, isComplete } = conversation.state();
  const isUnknown = messages.length === 0 && !isComplete && (await conversation.open()) === false;
  if (isUnknown) throw new Failure('unsent', UNREACHABLE);
  return newestIdBefore(conversation);
}

/** The newest message's id. If it cannot be had, it is infinite, so that no later message counts as newer. */
export async function newestIn(chat: ChatRef): Promise<number> {
  const isThere = await chatsOfKind(chat.kind).loadHistory(chat.id);
  return isThere ? (getLoadedMessages(chat).at(-1)?.id ?? 0) : Number.MAX_SAFE_INTEGER;
}

/**
 * The user's own messages since then, however many others were posted. Fails while the connection is away: what was on its
 * way may still arrive until there is a new one.
 */
export async function loadOwnMessages({ kind, id }: ChatRef, isOlder: (message: Message) => boolean) {
  if (!useChat.getState().connected) throw new Failure('unsent', UNREACHABLE);
  return ownAmong(await chatsOfKind(kind).since(id, isOlder));
}

const ownAmong = (messages: readonly Message[]) => {
  const userId = useAuth.getState().user?.id;
  return messages.filter(({ authorId }) => authorId === userId);
};

/** The fields of a message by which sent text is recognised. */
export type Said = Pick<Message, 'id' | 'content'> & Partial<Pick<Message, 'replyToId' | 'attachmentUrl'>>;

/** Whether a message is what was sent: the same words may also stand under another picture, or answer another message. */
export const isSameMessage = (
  { content, replyToId, attachmentUrl }: Omit<Said, 'id'>,
  { text, replyTo, attachment }: Pick<Outgoing, 'text'> & Partial<Pick<Outgoing, 'replyTo' | 'attachment'>>,
): boolean =>
  content === text &&
  (replyToId ?? null) === (replyTo?.id ?? null) &&
  (attachmentUrl ?? null) === (attachment?.url ?? null);

const isSaying = (message: Said, sent: Outgoing) =>
  message.id > sent.after &&
  !sent.notIn.includes(message.id) &&
  // A scheduled message cannot be a reply.
  isSameMessage(message, sent.sendAt ? { ...sent, replyTo: null } : sent);

const isPlanned = ({ content, sendAt }: ScheduledMessage, sent: Outgoing) =>
  sent.sendAt !== null && content === sent.text && Date.parse(sendAt) === Date.parse(sent.sendAt);

/**
 * Whether the server may have posted the text. A scheduled message that has failed stands in the drafts of all windows, and any
 * of them may have sent it again.
 */
const mayHaveArrived = ({ state, scheduledId }: Outgoing) =>
  state === 'sending' || state === 'posted' || state === 'unknown' || (scheduledId && state !== 'gone');

type Known = {
  /** The user's messages, complete from the id `from` on. */
  readonly said: readonly Said[];
  readonly from: number;
  readonly planned?: readonly ScheduledMessage[];
};

/** Removes texts from the draft that are found among the messages of the conversation. */
export function settle(draftId: string, { said, from, planned = [] }: Known): void {
  for (const { id, after } of getDraft(draftId).outbox.filter(mayHaveArrived)) {
    const sent = findInOutbox(draftId, id);
    const message = sent && after >= from && said.find(one => isSaying(one, sent));
    if (!sent || (!message && !planned.some(one => isPlanned(one, sent)))) continue;
    removeFromOutbox(draftId, id);
    // Each message accounts for one text only: the same text may have been sent twice.
    for (const other of getDraft(draftId).outbox)
      if (message) changeInOutbox(draftId, other.id, { notIn: [...other.notIn, message.id] });
  }
}

/** Removes texts from the draft that are in the conversation's loaded list by now. */
export function look(draftId: string): void {
  const { chat, outbox } = getDraft(draftId);
  if (chat && outbox.some(mayHaveArrived))
    settle(draftId, { said: ownAmong(getLoadedMessages(chat)), from: getCompleteFrom(chat) });
}

/** A conversation that may no longer be read counts as one without the text. */
const nothingIfRefused = (failure: unknown): readonly never[] => {
  if (isRefused(failure)) return [];
  throw failure;
};

const isOpen = ({ state }: Outgoing) => state === 'unknown' || state === 'posted';

/**
 * Finds out whether texts whose answer was lost were posted, and updates the state of each. `findSaid` gives the user's
 * messages since a given one. Fails while that is not known.
 */
export async function learn(draftId: string, findSaid: (after: number) => Promise<readonly Said[]>) {
  const { chat, outbox } = getDraft(draftId);
  const open = outbox.filter(isOpen);
  if (open.length === 0) return;
  const hasPlans = chat && open.some(({ sendAt }) => sendAt);
  const planned = hasPlans ? await api.scheduled(targetOf(chat)).catch(nothingIfRefused) : [];
  // Scheduled messages that have come due since their list was loaded are among the messages.
  const from = Math.min(...open.map(({ after }) => after));
  settle(draftId, { said: await findSaid(from).catch(nothingIfRefused), from, planned });
  for (const { id, state } of open) {
    // It may have been sent again meanwhile.
    if (findInOutbox(draftId, id)?.state !== state) continue;
    // A text that was posted and is not there has been deleted since.
    if (state === 'posted') removeFromOutbox(draftId, id);
    else returnMessage(draftId, id, { state: 'unsent', error: NOT_SENT });
  }
}

/** Asks until it is known what was posted. Stops while the connection is away, and is called again at its return. */
export const findOut = oneAtATime(draftId =>
  ignoreFailure(
    untilKnown(async () => {
      look(draftId);
      const { chat } = getDraft(draftId);
      if (chat && useChat.getState().connected)
        await learn(draftId, after => loadOwnMessages(chat, ({ id }) => id <= after));
    }),
    'somebody has signed out',
  ),
);

/** Follows the loaded lists, and asks after each return of the connection. Gives the function that ends it. */
export function watchArrivals(): () => void {
  return together([
    useChat.subscribe(forAllDrafts(look)),
    useSocial.subscribe(forAllDrafts(look)),
    subscribeMissed(cause => {
      if (cause !== 'sleep') forAllDrafts(forgetConnectionErrors)();
      forAllDrafts(findOut)();
    }),
  ]);
}
