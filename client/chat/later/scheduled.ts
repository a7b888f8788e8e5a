import { useEffect } from 'react';
import { create } from 'zustand';
import type { ScheduledMessage, ScheduledTarget } from '#contract/people/account.ts';
import { ignoreFailure, inTurn, oneAtATime } from '#core/async.ts';
import { getHub } from '#core/hub/chatHub.ts';
import { hearHub } from '#core/hub/hearHub.ts';
import { subscribeMissed } from '#core/hub/missed.ts';
import { untilAnswered, untilKnown } from '#core/hub/untilAnswered.ts';
import { together } from '#core/listeners.ts';
import { chatsOfKind } from '#core/messages/chatIn.ts';
import type { ChatRef, Conversation, Message } from '#core/messages/conversation.ts';
import { notify } from '#core/notifications/notify.ts';
import { api } from '#core/requests/api.ts';
import { isRefused } from '#core/requests/failure.ts';
import { serverNow } from '#core/time/serverNow.ts';
import { whileVisible } from '#core/whileVisible.ts';
import { loadOwnMessages, newestIn, targetOf } from '../drafts/arrivals.ts';
import {
  type Correction,
  changeDraft,
  type Draft,
  getDraft,
  NO_DRAFT,
  type Outgoing,
  openDraft,
  useDrafts,
} from '../drafts/drafts.ts';
import { removeFromOutbox, returnText } from '../drafts/outbox.ts';
import { navTargetOf } from '../drafts/unsentNotice.ts';

const RELOAD_MS = 30_000;

type Drafts = Readonly<Record<string, Draft>>;

const chatOf = (target: ScheduledTarget): ChatRef =>
  'channelId' in target
    ? { kind: 'channel', id: target.channelId }
    : { kind: 'direct', id: target.conversationId };

const NOTHING: readonly ScheduledMessage[] = [];

/** What the user has written for later, by conversation. */
const useScheduled = create<Readonly<Record<string, readonly ScheduledMessage[]>>>()(() => ({}));

/** One request a conversation at a time, so that no late answer brings back a deleted message. */
const readers: Record<Conversation['kind'], (id: string) => Promise<void>> = {
  channel: oneAtATime(id => read({ kind: 'channel', id })),
  direct: oneAtATime(id => read({ kind: 'direct', id })),
};

/** Conversations whose lists are being loaded: the answer may contain a message that is posted at this moment. */
const beingRead = new Set<ChatRef>();

/** Conversations on screen. */
const shown = new Set<ChatRef>();

async function read(chat: ChatRef): Promise<void> {
  beingRead.add(chat);
  const isWanted = () => [...shown, ...knownChats()].some(({ id }) => id === chat.id);
  const planned = await untilAnswered(() => api.scheduled(targetOf(chat)), { isWanted })
    .catch(() => null)
    .finally(() => beingRead.delete(chat));
  // Without an answer the list stays as it was.
  if (!planned) return;
  useScheduled.setState({ [chat.id]: planned.filter(({ failed }) => !failed) });
  for (const item of planned) if (item.failed) await returnToWriter(item);
}

/** Null ends the edit of that scheduled message. */
export const setCorrection = (draftId: string, messageId: string, correction: Correction | null): void =>
  changeDraft(draftId, draft => {
    const others = draft.corrections.filter(({ id }) => id !== messageId);
    return { ...draft, corrections: correction ? [...others, correction] : others };
  });

/** To be called after every change. */
export const refreshScheduled = ({ kind, id }: ChatRef): Promise<void> => readers[kind](id);

export type Planned = Pick<ScheduledMessage, 'id' | 'content' | 'sendAt'>;

/** What waits to be sent in a conversation, and what was being changed when it was sent. */
export function useScheduledMessages({ kind, id }: ChatRef): readonly Planned[] {
  useEffect(() => {
    const chat = { kind, id };
    const refresh = () => void refreshScheduled(chat);
    shown.add(chat);
    refresh();
    // No event tells what was changed or cancelled on another device.
    const lookAgain = () => useScheduled.getState()[id]?.length && refresh();
    return together([
      // Another window may have planned something here.
      subscribeMissed(refresh),
      whileVisible(RELOAD_MS, lookAgain),
      () => shown.delete(chat),
    ]);
  }, [kind, id]);
  const items = useScheduled(lists => lists[id] ?? NOTHING);
  const corrections = useDrafts(drafts => (drafts[id] ?? NO_DRAFT).corrections);
  const gone = corrections.filter(one => one.text !== one.content && !items.some(item => item.id === one.id));
  return [...gone, ...items];
}

const allKnown = () => Object.values(useScheduled.getState()).flat();

const refreshAll = (chats: readonly ChatRef[]) => Promise.all(chats.map(refreshScheduled));

/** Where something waits, once for each conversation. */
const knownChats = () =>
  Object.values(useScheduled.getState()).flatMap(([first]) => (first ? [chatOf(first)] : []));

/** Keeps up with what the server posts. Gives the function that ends it. */
export function startScheduled(): () => void {
  const refresh = () => refreshAll([...knownChats(), ...beingRead]);
  const catchUp = () => void Promise.all([refresh(), takeBackFailed()]);
  // Otherwise the first connection begins it.
  if (getHub().state === 'Connected') catchUp();
  return together([
    hearHub({ ScheduledSent: refresh, ScheduledFailed: takeBackUnsent }),
    subscribeMissed(cause => cause !== 'sleep' && catchUp()),
    useDrafts.subscribe(forgetGone),
    () => useScheduled.setState({}, true),
  ]);
}

/** The page can be closed at any time, so the server deletes returned messages only once they were sent or given up. */
function forgetGone(drafts: Drafts, before: Drafts): void {
  for (const [draftId, draft] of Object.entries(drafts)) {
    if (draft === before[draftId]) continue;
    const isNew = ({ id }: Outgoing) => before[draftId]?.outbox.find(one => one.id === id)?.state !== 'gone';
    for (const one of draft.outbox) if (one.state === 'gone' && isNew(one)) void forget(draftId, one);
  }
}

const forget = (draftId: string, { id, scheduledId = '' }: Outgoing) =>
  ignoreFailure(
    api
      .unschedule(scheduledId)
      .catch(failure => {
        // A refusal means that another window has deleted it already.
        if (!isRefused(failure)) throw failure;
      })
      .then(() => removeFromOutbox(draftId, id)),
    'the next look at the list tries again',
  );

/** Loads the scheduled messages that could not be posted, of all conversations. Older servers cannot list them. */
async function takeBackFailed(): Promise<void> {
  const planned = await untilAnswered(() => api.scheduled()).catch(() => []);
  for (const item of planned) if (item.failed) await returnToWriter(item);
}

/** How many have come back to this page. */
let returned = 0;

/** Two at once would both bring back the same words. */
const oneByOne = inTurn();

/** The server does not say what it could not post. */
const takeBackUnsent = () =>
  oneByOne(async () => {
    const returnedBefore = returned;
    const before = allKnown();
    await refreshAll(knownChats());
    await takeBackFailed();
    if (returned > returnedBefore) return;
    // This server does not keep such messages: those that were due, are gone from the list and were not posted must have
    // failed.
    const left = new Set(allKnown().map(({ id }) => id));
    for (const item of before) {
      const isDue = Date.parse(item.sendAt) <= serverNow();
      if (isDue && !left.has(item.id) && !(await isPosted(item))) await returnToWriter(item);
    }
  });

async function isPosted(item: ScheduledMessage): Promise<boolean> {
  const isOlder = ({ createdAt }: Message) => Date.parse(createdAt) < Date.parse(item.sendAt);
  try {
    const said = await untilKnown(() => loadOwnMessages(chatOf(item), isOlder));
    return said.some(({ content }) => content === item.content);
  } catch (failure) {
    // Where the user may no longer read, nothing was posted for them.
    return !isRefused(failure);
  }
}

/** Puts the text back into its draft, in every open window. Once one has sent it, the others remove it. */
async function returnToWriter(item: ScheduledMessage): Promise<void> {
  const chat = chatOf(item);
  const { id } = chat;
  const after = await newestIn(chat);
  const here = getDraft(id).outbox.find(({ scheduledId }) => scheduledId === item.id);
  if (here?.state === 'gone') await forget(id, here);
  if (here) return;
  returned += 1;
  const error = 'Your scheduled message could not be sent.';
  const changed = getDraft(id)
    .corrections.find(one => one.id === item.id)
    ?.text.trim();
  const text = changed || item.content;
  setCorrection(id, item.id, null);
  openDraft(chat);
  returnText(id, { text, after, scheduledId: item.failed ? item.id : undefined }, error);
  tellUnlessOpen(chat, error, text);
}

function tellUnlessOpen(chat: ChatRef, title: string, body: string): void {
  if (chatsOfKind(chat.kind).activeId === chat.id) return;
  notify({ title, body, kind: 'notify', target: navTargetOf(chat) });
}
