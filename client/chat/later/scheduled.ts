import { useEffect } from 'react';
import { create } from 'zustand';
import type { ScheduledMessage, ScheduledTarget } from '#contract/people/account.ts';
import { createQueue, ignoreFailure, oneAtATime } from '#core/async.ts';
import { getHub } from '#core/hub/chatHub.ts';
import { subscribeMissed } from '#core/hub/missed.ts';
import { retryAcrossConnections, retryUntilAnswered } from '#core/hub/retryUntilAnswered.ts';
import { subscribeHubEvents } from '#core/hub/subscribeHubEvents.ts';
import { combineStops } from '#core/listeners.ts';
import { getChats } from '#core/messages/baseConversation.ts';
import type { ChatRef, Conversation, Message } from '#core/messages/conversation.ts';
import { notify } from '#core/notifications/notify.ts';
import { repeatWhileVisible } from '#core/page/repeatWhileVisible.ts';
import { api } from '#core/requests/api.ts';
import { isRefused } from '#core/requests/failure.ts';
import { getServerTime } from '#core/time/serverTime.ts';
import { getLoadedMessages, getScheduledTarget, loadOwnMessages } from '../drafts/arrivals.ts';
import {
  type Correction,
  changeDraft,
  type Draft,
  getDraft,
  NO_DRAFT,
  type OutboxMessage,
  openDraft,
  useDrafts,
} from '../drafts/drafts.ts';
import { removeFromOutbox, returnText } from '../drafts/outbox.ts';
import { getNavTarget } from '../drafts/unsentNotice.ts';

const RELOAD_MS = 30_000;

type Drafts = Readonly<Record<string, Draft>>;

const getChat = (target: ScheduledTarget): ChatRef =>
  'channelId' in target
    ? { kind: 'channel', id: target.channelId }
    : { kind: 'direct', id: target.conversationId };

const NOTHING: readonly ScheduledMessage[] = [];

/** The user's scheduled messages, by conversation. */
const useScheduled = create<Readonly<Record<string, readonly ScheduledMessage[]>>>()(() => ({}));

/** One request at a time for each conversation, so that a delayed response can't bring back a deleted message. */
const loaders: Record<Conversation['kind'], (id: string) => Promise<void>> = {
  channel: oneAtATime(id => load({ kind: 'channel', id })),
  direct: oneAtATime(id => load({ kind: 'direct', id })),
};

/** Conversations whose lists are being loaded. The response may contain a message that is posted in the meantime. */
const loading = new Set<ChatRef>();

/** Conversations whose scheduled messages are on screen. */
const visible = new Set<ChatRef>();

async function load(chat: ChatRef): Promise<void> {
  loading.add(chat);
  const isWanted = () => [...visible, ...getScheduledChats()].some(({ id }) => id === chat.id);
  const scheduled = await retryUntilAnswered(() => api.scheduled(getScheduledTarget(chat)), { isWanted })
    .catch(() => null)
    .finally(() => loading.delete(chat));
  // Without a response, the list stays as it was.
  if (!scheduled) return;
  useScheduled.setState({ [chat.id]: scheduled.filter(({ failed }) => !failed) });
  for (const item of scheduled) if (item.failed) await returnToDraft(item);
}

/** Null ends the correction of that message. */
export const setCorrection = (draftId: string, messageId: string, correction: Correction | null): void =>
  changeDraft(draftId, draft => {
    const others = draft.corrections.filter(({ id }) => id !== messageId);
    return { ...draft, corrections: correction ? [...others, correction] : others };
  });

/** Reloads a conversation's scheduled messages. Call this after every change. */
export const refreshScheduled = ({ kind, id }: ChatRef): Promise<void> => loaders[kind](id);

export type ScheduledItem = Pick<ScheduledMessage, 'id' | 'content' | 'sendAt'>;

/** A conversation's scheduled messages. Includes messages that were posted while the user was correcting them. */
export function useScheduledMessages({ kind, id }: ChatRef): readonly ScheduledItem[] {
  useEffect(() => {
    const chat = { kind, id };
    const refresh = () => void refreshScheduled(chat);
    visible.add(chat);
    refresh();
    // Check regularly, because there is no event for changes made on another device.
    const checkAgain = () => useScheduled.getState()[id]?.length && refresh();
    return combineStops([
      // Refresh after missed events, because another window may have scheduled a message.
      subscribeMissed(refresh),
      repeatWhileVisible(RELOAD_MS, checkAgain),
      () => visible.delete(chat),
    ]);
  }, [kind, id]);
  const items = useScheduled(lists => lists[id] ?? NOTHING);
  const corrections = useDrafts(drafts => (drafts[id] ?? NO_DRAFT).corrections);
  const posted = corrections.filter(
    one => one.text !== one.content && !items.some(item => item.id === one.id),
  );
  return [...posted, ...items];
}

const getAllScheduled = () => Object.values(useScheduled.getState()).flat();

const refreshAll = (chats: readonly ChatRef[]) => Promise.all(chats.map(refreshScheduled));

const getScheduledChats = () =>
  Object.values(useScheduled.getState()).flatMap(([first]) => (first ? [getChat(first)] : []));

/** Updates the lists when the server posts scheduled messages. Returns a function that stops it. */
export function startScheduled(): () => void {
  const refresh = () => refreshAll([...getScheduledChats(), ...loading, ...visible]);
  const catchUp = () => void Promise.all([refresh(), returnFailed()]);
  // If there is no connection yet, `subscribeMissed` calls `catchUp` on the first one.
  if (getHub().state === 'Connected') catchUp();
  return combineStops([
    subscribeHubEvents({ ScheduledSent: refresh, ScheduledFailed: returnUnsent }),
    subscribeMissed(cause => cause !== 'sleep' && catchUp()),
    useDrafts.subscribe(deleteReturned),
    () => useScheduled.setState({}, true),
  ]);
}

/**
 * Deletes returned messages from the server once they were sent or discarded here. Until then, the server keeps them, since
 * the page may be closed at any time.
 */
function deleteReturned(drafts: Drafts, before: Drafts): void {
  for (const [draftId, draft] of Object.entries(drafts)) {
    if (draft === before[draftId]) continue;
    const isNew = ({ id }: OutboxMessage) =>
      before[draftId]?.outbox.find(one => one.id === id)?.state !== 'deleting';
    for (const one of draft.outbox)
      if (one.state === 'deleting' && isNew(one)) void deleteScheduled(draftId, one);
  }
}

const deleteScheduled = (draftId: string, { id, scheduledId = '' }: OutboxMessage) =>
  ignoreFailure(
    api
      .unschedule(scheduledId)
      .catch(failure => {
        // If the server refuses, another window has already deleted the message.
        if (!isRefused(failure)) throw failure;
      })
      .then(() => removeFromOutbox(draftId, id)),
    'it is tried again when the list is loaded',
  );

/**
 * Moves scheduled messages that could not be posted back to their drafts, in all conversations. Older servers
 * can't list these messages.
 */
async function returnFailed(): Promise<void> {
  const scheduled = await retryUntilAnswered(() => api.scheduled()).catch(() => []);
  for (const item of scheduled) if (item.failed) await returnToDraft(item);
}

/** Number of messages that have returned to this page. */
let returned = 0;

/** Runs one at a time, because two runs at once would return the same message twice. */
const enqueue = createQueue();

/** Finds the message that could not be posted, and returns it to its draft. The event doesn't say which message it was. */
const returnUnsent = () =>
  enqueue(async () => {
    const returnedBefore = returned;
    const before = getAllScheduled();
    await refreshAll(getScheduledChats());
    await returnFailed();
    if (returned > returnedBefore) return;
    // This server doesn't keep failed messages. So a message has failed if it was due, is no longer in the list, and wasn't
    // posted.
    const left = new Set(getAllScheduled().map(({ id }) => id));
    for (const item of before) {
      const isDue = Date.parse(item.sendAt) <= getServerTime();
      if (isDue && !left.has(item.id) && !(await isPosted(item))) await returnToDraft(item);
    }
  });

async function isPosted(item: ScheduledMessage): Promise<boolean> {
  const isOlder = ({ createdAt }: Message) => Date.parse(createdAt) < Date.parse(item.sendAt);
  try {
    const own = await retryAcrossConnections(() => loadOwnMessages(getChat(item), isOlder));
    return own.some(({ content }) => content === item.content);
  } catch (failure) {
    // If the server refuses, the user has lost access to the conversation, and nothing of theirs was posted there.
    return !isRefused(failure);
  }
}

/**
 * Returns the newest message's id. If it can't be loaded, returns a number above all ids. Otherwise an older message with
 * the same text could be mistaken for the failed one, sent again in another window.
 */
async function loadNewestId(chat: ChatRef): Promise<number> {
  const isLoaded = await getChats(chat.kind).loadHistory(chat.id);
  return isLoaded ? (getLoadedMessages(chat).at(-1)?.id ?? 0) : Number.MAX_SAFE_INTEGER;
}

/** Returns a failed message to its draft, in every open window. Once one window has sent it, the others remove it. */
async function returnToDraft(item: ScheduledMessage): Promise<void> {
  const chat = getChat(item);
  const { id } = chat;
  const after = await loadNewestId(chat);
  const here = getDraft(id).outbox.find(({ scheduledId }) => scheduledId === item.id);
  if (here?.state === 'deleting') await deleteScheduled(id, here);
  if (here) return;
  returned += 1;
  const title = 'Your scheduled message could not be sent';
  const changed = getDraft(id)
    .corrections.find(one => one.id === item.id)
    ?.text.trim();
  const text = changed || item.content;
  setCorrection(id, item.id, null);
  openDraft(chat);
  returnText(id, { text, after, scheduledId: item.failed ? item.id : undefined }, `${title}.`);
  notifyUnlessOpen(chat, title, text);
}

function notifyUnlessOpen(chat: ChatRef, title: string, body: string): void {
  if (getChats(chat.kind).activeId === chat.id) return;
  notify({ title, body, kind: 'notify', target: getNavTarget(chat) });
}
