import { useEffect } from 'react';
import { create } from 'zustand';
import type { ScheduledMessage, ScheduledTarget } from '#contract/people/account.ts';
import { ignoreFailure, inTurn, oneAtATime } from '#core/async.ts';
import { subscribeHubReconnected } from '#core/hub/chatHub.ts';
import { hearHub } from '#core/hub/hearHub.ts';
import { subscribeMissed } from '#core/hub/missed.ts';
import { together } from '#core/listeners.ts';
import { useChat } from '#core/messages/chat.ts';
import type { ChatRef, Conversation } from '#core/messages/conversation.ts';
import { useSocial } from '#core/messages/social.ts';
import { notify } from '#core/notices/notify.ts';
import { api } from '#core/requests/api.ts';
import { serverNow } from '#core/serverNow.ts';
import { serverOfChannel } from '#core/servers/serverLists.ts';
import { useAuth } from '#core/session/auth.ts';
import { catchUpIn, messagesIn, settle, targetOf } from '../drafts/arrivals.ts';
import {
  changeDraft,
  correctInDraft,
  type Draft,
  draftIn,
  NO_DRAFT,
  returnWords,
  unsentWords,
  useDrafts,
} from '../drafts/drafts.ts';

type Drafts = Readonly<Record<string, Draft>>;

const chatOf = (target: ScheduledTarget): ChatRef =>
  'channelId' in target
    ? { kind: 'channel', id: target.channelId }
    : { kind: 'direct', id: target.conversationId };

const NOTHING: readonly ScheduledMessage[] = [];

/** What the user has written for later, by conversation. */
const useScheduled = create<Readonly<Record<string, readonly ScheduledMessage[]>>>()(() => ({}));

/** One read a conversation at a time, so that no late answer brings back what is gone. */
const readers: Record<Conversation['kind'], (id: string) => Promise<void>> = {
  channel: oneAtATime(id => read({ kind: 'channel', id })),
  direct: oneAtATime(id => read({ kind: 'direct', id })),
};

/** Whose answers are on their way: they may hold what is being posted at this moment. */
const beingRead = new Set<ChatRef>();

async function read(chat: ChatRef): Promise<void> {
  beingRead.add(chat);
  const planned = await api
    .scheduled(targetOf(chat))
    .catch(() => null)
    .finally(() => beingRead.delete(chat));
  // Without an answer the list stays as it was.
  if (!planned) return;
  settle(chat.id, planned);
  useScheduled.setState({ [chat.id]: planned.filter(({ failed }) => !failed) });
  for (const item of planned) if (item.failed) await returnToWriter(item);
}

/** To be called after every change. */
export const refreshScheduled = ({ kind, id }: ChatRef): Promise<void> => readers[kind](id);

export type Planned = Pick<ScheduledMessage, 'id' | 'content' | 'sendAt'>;

/** What waits to be sent in a conversation, and what was being changed when it was sent. */
export function useScheduledMessages({ kind, id }: ChatRef): readonly Planned[] {
  useEffect(() => {
    const refresh = () => void refreshScheduled({ kind, id });
    refresh();
    // Another window may have planned something here.
    return subscribeMissed(refresh);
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
  void takeBackFailed();
  return together([
    hearHub({ ScheduledSent: refresh, ScheduledFailed: takeBackUnsent }),
    subscribeHubReconnected(() => {
      void refresh();
      void takeBackFailed();
    }),
    useDrafts.subscribe(forgetTaken),
    () => useScheduled.setState({}, true),
  ]);
}

const forget = (id: string) => ignoreFailure(api.unschedule(id), 'the next look at the list tries again');

const returnedIn = ({ inFlight, inField, waiting }: Draft) =>
  [...inFlight, ...inField, ...waiting].flatMap(({ scheduledId }) => scheduledId ?? []);

/** A page can end at any time: only once somebody has done something with returned words, the server lets them go. */
function forgetTaken(drafts: Drafts, before: Drafts): void {
  for (const [chatId, draft] of Object.entries(drafts)) {
    if (draft === before[chatId]) continue;
    const left = returnedIn(draft);
    for (const id of returnedIn(before[chatId] ?? NO_DRAFT)) if (!left.includes(id)) void forget(id);
  }
}

/** What could not be posted while nobody looked, wherever that was to be. Not every server can list it. */
async function takeBackFailed(): Promise<void> {
  const planned = await api.scheduled().catch(() => []);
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
    // This server forgets such messages: what was due, is gone and stands nowhere must have been it.
    const left = new Set(allKnown().map(({ id }) => id));
    for (const item of before) {
      const isDue = Date.parse(item.sendAt) <= serverNow();
      if (isDue && !left.has(item.id) && !(await isPosted(item))) await returnToWriter(item);
    }
  });

async function isPosted(item: ScheduledMessage): Promise<boolean> {
  const chat = chatOf(item);
  await catchUpIn(chat);
  const userId = useAuth.getState().user?.id;
  return messagesIn(chat).some(
    ({ authorId, content, createdAt }) =>
      authorId === userId && content === item.content && Date.parse(createdAt) >= Date.parse(item.sendAt),
  );
}

/** Brings the words back to where they were written, in every open window: once one has sent them, the others let go. */
async function returnToWriter(item: ScheduledMessage): Promise<void> {
  const chat = chatOf(item);
  const { id } = chat;
  const isKnown = await catchUpIn(chat);
  if (!draftIn(id).unscheduled.includes(item.id)) {
    returned += 1;
    const error = 'Your scheduled message could not be sent.';
    const text =
      draftIn(id)
        .corrections.find(one => one.id === item.id)
        ?.text.trim() || item.content;
    correctInDraft(id, item.id, null);
    const after = isKnown ? (messagesIn(chat).at(-1)?.id ?? 0) : null;
    changeDraft(id, draft => ({ ...draft, chat, unscheduled: [...draft.unscheduled, item.id] }));
    const scheduledId = item.failed && item.id;
    returnWords(id, { ...unsentWords(text, null, error), after, scheduledId });
    tellUnlessOpen(chat, error, text);
  } else if (!returnedIn(draftIn(id)).includes(item.id)) {
    await forget(item.id);
  }
}

function tellUnlessOpen({ kind, id }: ChatRef, title: string, body: string): void {
  const isOpen =
    id === (kind === 'channel' ? useChat.getState().activeChannelId : useSocial.getState().activeConvoId);
  if (isOpen) return;
  notify({
    title,
    body,
    kind: 'notify',
    target:
      kind === 'channel'
        ? { type: 'channel', channelId: id, serverId: serverOfChannel(id) }
        : { type: 'dm', conversationId: id },
  });
}
