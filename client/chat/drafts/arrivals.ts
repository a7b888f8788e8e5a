import type { ScheduledMessage, ScheduledTarget } from '#contract/people/account.ts';
import { ignoreFailure, oneAtATime } from '#core/async.ts';
import { subscribeMissed } from '#core/hub/missed.ts';
import { retryAcrossConnections } from '#core/hub/retryUntilAnswered.ts';
import { combineStops } from '#core/listeners.ts';
import { getChats } from '#core/messages/baseConversation.ts';
import { useChat } from '#core/messages/chat.ts';
import { type ChatRef, type Conversation, type Message, NO_MESSAGES } from '#core/messages/conversation.ts';
import { useSocial } from '#core/messages/social.ts';
import { api } from '#core/requests/api.ts';
import { Failure, isRefused, UNREACHABLE_TEXT } from '#core/requests/failure.ts';
import { useAuth } from '#core/session/auth.ts';
import { forAllDrafts, getDraft, type OutboxMessage } from './drafts.ts';
import {
  changeInOutbox,
  findInOutbox,
  NOT_SENT,
  removeFromOutbox,
  replaceConnectionErrors,
  returnMessage,
} from './outbox.ts';

/**
 * A sent message has arrived once it is found in its conversation. Then it is removed from the outbox. The server's response
 * isn't enough to decide that, because it is lost when the connection drops.
 *
 * `checkList` looks for messages in the loaded list, and `checkServer` asks the server. `findArrivals` does both until it is
 * known for each message whether it was posted.
 */

/** Returns how the server identifies the conversation of a scheduled message. */
export const getScheduledTarget = ({ kind, id }: ChatRef): ScheduledTarget =>
  kind === 'channel' ? { channelId: id } : { conversationId: id };

export const getLoadedMessages = ({ kind, id }: ChatRef): readonly Message[] =>
  getChats(kind).messages[id] ?? NO_MESSAGES;

/** Returns the message id from which on the loaded list is complete and up to date. */
export function getCompleteFrom(chat: ChatRef): number {
  const { isCurrent, historyComplete } = getChats(chat.kind);
  if (!isCurrent(chat.id)) return Number.POSITIVE_INFINITY;
  return historyComplete[chat.id] ? 0 : (getLoadedMessages(chat)[0]?.id ?? Number.POSITIVE_INFINITY);
}

/**
 * The newest message's id: messages that are posted from now on have a higher one. If the conversation's list is empty, the
 * newest id of all other loaded lists is used, since ids ascend across conversations.
 */
function getNewestId(chat: ChatRef): number {
  const newest = getLoadedMessages(chat).at(-1)?.id;
  return (
    newest ?? Math.max(0, ...Object.values(getChats(chat.kind).messages).map(list => list.at(-1)?.id ?? 0))
  );
}

/**
 * Call this before sending, to tell the new message from older ones with the same text. Rejects if the conversation can't be
 * loaded.
 */
export async function loadNewestId(conversation: Conversation): Promise<number> {
  const { messages, isComplete } = conversation.state();
  const isUnknown = messages.length === 0 && !isComplete && (await conversation.open()) === false;
  if (isUnknown) throw new Failure('unsent', UNREACHABLE_TEXT);
  return getNewestId(conversation);
}

const filterOwn = (messages: readonly Message[]) => {
  const userId = useAuth.getState().user?.id;
  return messages.filter(({ authorId }) => authorId === userId);
};

/**
 * Loads the user's own messages back to the first one that `isOlder`. Rejects while offline: messages that are on their way can
 * still arrive until there is a new connection.
 */
export async function loadOwnMessages({ kind, id }: ChatRef, isOlder: (message: Message) => boolean) {
  if (!useChat.getState().connected) throw new Failure('unsent', UNREACHABLE_TEXT);
  return filterOwn(await getChats(kind).since(id, isOlder));
}

export type PostedMessage = Pick<Message, 'id' | 'content'> &
  Partial<Pick<Message, 'replyToId' | 'attachmentUrl'>>;

/** True if a posted message is the one that was sent: same text, same attachment, and a reply to the same message. */
export const isSameMessage = (
  { content, replyToId, attachmentUrl }: Omit<PostedMessage, 'id'>,
  {
    text,
    replyTo,
    attachment,
  }: Pick<OutboxMessage, 'text'> & Partial<Pick<OutboxMessage, 'replyTo' | 'attachment'>>,
): boolean =>
  content === text &&
  (replyToId ?? null) === (replyTo?.id ?? null) &&
  (attachmentUrl ?? null) === (attachment?.url ?? null);

const isPosted = (sent: OutboxMessage, message: PostedMessage) =>
  message.id > sent.after &&
  !sent.matchedIds.includes(message.id) &&
  // Ignores `replyTo` of a scheduled message, because it can't be a reply.
  isSameMessage(message, sent.sendAt ? { ...sent, replyTo: null } : sent);

const isScheduled = (sent: OutboxMessage, { content, sendAt }: ScheduledMessage) =>
  sent.sendAt !== null && content === sent.text && Date.parse(sendAt) === Date.parse(sent.sendAt);

/**
 * True if the message may already be in its conversation. A failed scheduled message returns to the drafts of all open
 * windows, and any of them may have sent it again.
 */
const mayHaveArrived = ({ state, scheduledId }: OutboxMessage) =>
  state === 'sending' || state === 'posted' || state === 'unknown' || (scheduledId && state !== 'deleting');

type OnServer = {
  /** The user's own messages, complete from the id `from` on. */
  readonly posted: readonly PostedMessage[];
  readonly from: number;
  readonly scheduled?: readonly ScheduledMessage[];
};

/** Removes messages from the outbox if the server has them. */
function removeArrived(draftId: string, { posted, from, scheduled = [] }: OnServer): void {
  for (const { id, after } of getDraft(draftId).outbox.filter(mayHaveArrived)) {
    const sent = findInOutbox(draftId, id);
    const match = sent && after >= from && posted.find(message => isPosted(sent, message));
    if (!sent || (!match && !scheduled.some(one => isScheduled(sent, one)))) continue;
    removeFromOutbox(draftId, id);
    // The same text may have been sent twice: each posted message matches only one of them.
    for (const other of getDraft(draftId).outbox)
      if (match) changeInOutbox(draftId, other.id, { matchedIds: [...other.matchedIds, match.id] });
  }
}

/** Removes the messages from the outbox that are in the conversation's loaded list. */
function checkList(draftId: string): void {
  const { chat, outbox } = getDraft(draftId);
  if (chat && outbox.some(mayHaveArrived))
    removeArrived(draftId, { posted: filterOwn(getLoadedMessages(chat)), from: getCompleteFrom(chat) });
}

/**
 * Returns an empty list if the user has lost access to the conversation, because nothing of theirs was posted there then.
 */
const emptyIfRefused = (failure: unknown): readonly never[] => {
  if (isRefused(failure)) return [];
  throw failure;
};

/**
 * Asks the server about all messages that are `posted` or `unknown`. Removes those that were posted, and
 * calls `returnMessage` for the others. `loadOwn` loads the user's messages with an id above `after`. Rejects
 * if the server doesn't respond.
 */
export async function checkServer(
  draftId: string,
  loadOwn: (after: number) => Promise<readonly PostedMessage[]>,
): Promise<void> {
  const { chat, outbox } = getDraft(draftId);
  const unchecked = outbox.filter(({ state }) => state === 'unknown' || state === 'posted');
  if (unchecked.length === 0) return;
  const hasScheduled = chat && unchecked.some(({ sendAt }) => sendAt);
  const scheduled = hasScheduled ? await api.scheduled(getScheduledTarget(chat)).catch(emptyIfRefused) : [];
  // Load the posted messages after the scheduled ones, so that a message that is posted in between is found here.
  const from = Math.min(...unchecked.map(({ after }) => after));
  removeArrived(draftId, { posted: await loadOwn(from).catch(emptyIfRefused), from, scheduled });
  for (const { id, state } of unchecked) {
    // Skip messages that were sent again during these requests.
    if (findInOutbox(draftId, id)?.state !== state) continue;
    // If a posted message isn't in the conversation any more, it was deleted.
    if (state === 'posted') removeFromOutbox(draftId, id);
    else returnMessage(draftId, id, { state: 'unsent', error: NOT_SENT });
  }
}

/** Checks until it is known which messages were posted. Does nothing while offline: `watchArrivals` calls it on reconnect. */
export const findArrivals = oneAtATime(draftId =>
  ignoreFailure(
    retryAcrossConnections(async () => {
      checkList(draftId);
      const { chat } = getDraft(draftId);
      if (chat && useChat.getState().connected)
        await checkServer(draftId, after => loadOwnMessages(chat, ({ id }) => id <= after));
    }),
    'the user has signed out',
  ),
);

/** Looks for arrived messages after each change of a loaded list, and on reconnect. Returns a function that stops it. */
export function watchArrivals(): () => void {
  return combineStops([
    useChat.subscribe(forAllDrafts(checkList)),
    useSocial.subscribe(forAllDrafts(checkList)),
    subscribeMissed(cause => {
      if (cause !== 'sleep') forAllDrafts(replaceConnectionErrors)();
      forAllDrafts(findArrivals)();
    }),
  ]);
}
