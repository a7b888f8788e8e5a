import { useEffect } from 'react';
import { create } from 'zustand';
import type { NavTarget } from '#contract/navTarget.ts';
import type { ScheduledMessage, ScheduledTarget } from '#contract/people/account.ts';
import { oneAtATime } from '#core/async.ts';
import { getHub } from '#core/hub/chatHub.ts';
import { subscribeMissed } from '#core/hub/missed.ts';
import { retryUntilAnswered } from '#core/hub/retryUntilAnswered.ts';
import { subscribeHubEvents } from '#core/hub/subscribeHubEvents.ts';
import { combineStops } from '#core/listeners.ts';
import { getChats } from '#core/messages/baseConversation.ts';
import type { ChatRef, Conversation } from '#core/messages/conversation.ts';
import { notify } from '#core/notifications/notify.ts';
import { repeatWhileVisible } from '#core/page/repeatWhileVisible.ts';
import { api } from '#core/requests/api.ts';
import { isRefused } from '#core/requests/failure.ts';
import { makeOnce } from '#core/requests/makeOnce.ts';
import { findServerOfChannel } from '#core/servers/serverLists.ts';
import { type Correction, changeDraft, getDraft, NO_DRAFT, useDrafts } from '../drafts/drafts.ts';
import { returnText } from '../drafts/field.ts';

const RELOAD_MS = 30_000;

/** Returns how the server identifies the conversation of a scheduled message. */
export const getScheduledTarget = ({ kind, id }: ChatRef): ScheduledTarget =>
  kind === 'channel' ? { channelId: id } : { conversationId: id };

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

/** Conversations whose scheduled messages are on screen. */
const visible = new Set<ChatRef>();

async function load(chat: ChatRef): Promise<void> {
  const isWanted = () => [...visible, ...getScheduledChats()].some(({ id }) => id === chat.id);
  const request = () => api.scheduled(getScheduledTarget(chat));
  const scheduled = await retryUntilAnswered(request, { isWanted }).catch(() => null);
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

/** Schedules a message only once, even if the response is lost. */
export const scheduleOnce = makeOnce((target: ScheduledTarget, text: string, sendAt: string) => ({
  list: () => api.scheduled(target),
  isCreatedItem: item => item.content === text && Date.parse(item.sendAt) === Date.parse(sendAt),
  send: () => api.schedule(target, text, sendAt),
}));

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

const getScheduledChats = () =>
  Object.values(useScheduled.getState()).flatMap(([first]) => (first ? [getChat(first)] : []));

/** Updates the lists when the server posts scheduled messages. Returns a function that stops it. */
export function startScheduled(): () => void {
  const refresh = () => Promise.all([...getScheduledChats(), ...visible].map(refreshScheduled));
  const catchUp = () => void Promise.all([refresh(), returnFailed()]);
  // If there is no connection yet, `subscribeMissed` calls `catchUp` on the first one.
  if (getHub().state === 'Connected') catchUp();
  return combineStops([
    subscribeHubEvents({ ScheduledSent: refresh, ScheduledFailed: catchUp }),
    subscribeMissed(cause => cause !== 'sleep' && catchUp()),
    () => useScheduled.setState({}, true),
  ]);
}

/** Moves scheduled messages that could not be posted back to their drafts, in all conversations. */
async function returnFailed(): Promise<void> {
  const scheduled = await retryUntilAnswered(() => api.scheduled()).catch(() => []);
  for (const item of scheduled) if (item.failed) await returnToDraft(item);
}

/** Ids of failed messages that have returned to their drafts on this page. */
const returned = new Set<string>();

/** Returns a failed message to its draft. If several windows are open, only the one that deletes it on the server does. */
async function returnToDraft(item: ScheduledMessage): Promise<void> {
  if (returned.has(item.id)) return;
  returned.add(item.id);
  const failure: unknown = await api.unschedule(item.id).catch(error => error);
  if (isRefused(failure)) return;
  const chat = getChat(item);
  const title = 'Your scheduled message could not be sent';
  const changed = getDraft(chat.id)
    .corrections.find(one => one.id === item.id)
    ?.text.trim();
  const text = changed || item.content;
  setCorrection(chat.id, item.id, null);
  returnText(chat.id, text, `${title}.`);
  notifyUnlessOpen(chat, title, text);
}

function notifyUnlessOpen({ kind, id }: ChatRef, title: string, body: string): void {
  if (getChats(kind).activeId === id) return;
  const target: NavTarget =
    kind === 'channel'
      ? { type: 'channel', channelId: id, serverId: findServerOfChannel(id) }
      : { type: 'dm', conversationId: id };
  notify({ title, body, kind: 'notify', target });
}
