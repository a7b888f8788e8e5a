import type { NavTarget } from '#contract/navTarget.ts';
import type { ScheduledMessage, ScheduledTarget } from '#contract/people/account.ts';
import { subscribeMissed } from '#core/hub/missed.ts';
import { subscribeHubEvents } from '#core/hub/subscribeHubEvents.ts';
import { combineStops } from '#core/listeners.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { getChats } from '#core/messages/baseConversation.ts';
import type { ChatRef } from '#core/messages/conversation.ts';
import { notify } from '#core/notifications/notify.ts';
import { api } from '#core/requests/api.ts';
import { isRefused } from '#core/requests/failure.ts';
import { returnText } from '../drafts/field.ts';

/** Returns how the server identifies the conversation of a scheduled message. */
export const getScheduledTarget = ({ kind, id }: ChatRef): ScheduledTarget =>
  kind === 'channel' ? { channelId: id } : { conversationId: id };

const NOTHING: readonly ScheduledMessage[] = [];

/** The user's scheduled messages in a conversation. Call `refresh` after every change. */
export function useScheduledMessages(chat: ChatRef) {
  const { data: items = NOTHING, reload: refresh } = useLoaded(`scheduled in ${chat.id}`, {
    load: async () => (await api.scheduled(getScheduledTarget(chat))).filter(({ failed }) => !failed),
    follow: onChange => subscribeHubEvents({ ScheduledSent: onChange, ScheduledFailed: onChange }),
  });
  return { items, refresh };
}

/** Moves scheduled messages that could not be posted back to their drafts. Returns a function that stops it. */
export function followScheduledFailures(): () => void {
  void returnFailed();
  return combineStops([subscribeHubEvents({ ScheduledFailed: returnFailed }), subscribeMissed(returnFailed)]);
}

async function returnFailed(): Promise<void> {
  const scheduled = await api.scheduled().catch(() => NOTHING);
  for (const item of scheduled) if (item.failed) await returnToDraft(item);
}

/** If several windows are open, only the one that deletes the message on the server shows its text. */
async function returnToDraft(item: ScheduledMessage): Promise<void> {
  const failure: unknown = await api.unschedule(item.id).catch(error => error);
  if (isRefused(failure)) return;
  const title = 'Your scheduled message could not be sent';
  const chat: ChatRef =
    'channelId' in item
      ? { kind: 'channel', id: item.channelId }
      : { kind: 'direct', id: item.conversationId };
  returnText(chat.id, item.content, `${title}.`);
  if (getChats(chat.kind).activeId === chat.id) return;
  const target: NavTarget =
    chat.kind === 'channel'
      ? { type: 'channel', channelId: chat.id }
      : { type: 'dm', conversationId: chat.id };
  notify({ title, body: item.content, kind: 'notify', target });
}
