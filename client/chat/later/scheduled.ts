import { useEffect } from 'react';
import { create } from 'zustand';
import type { ScheduledMessage, ScheduledTarget } from '#contract/people/account.ts';
import { ignoreFailure, oneAtATime } from '#core/async.ts';
import { subscribeHubReconnected } from '#core/hub/chatHub.ts';
import { hearHub } from '#core/hub/hearHub.ts';
import { together } from '#core/listeners.ts';
import type { Conversation } from '#core/messages/conversation.ts';
import { api } from '#core/requests/api.ts';

type Place = Pick<Conversation, 'kind' | 'id'>;

/** How the server names a conversation for messages that come later. */
export const targetOf = ({ kind, id }: Place): ScheduledTarget =>
  kind === 'channel' ? { channelId: id } : { conversationId: id };

const NOTHING: readonly ScheduledMessage[] = [];

/** What the user has written for later, by conversation. */
const useScheduled = create<Readonly<Record<string, readonly ScheduledMessage[]>>>()(() => ({}));

/** One read a conversation at a time, so that no late answer brings back what is gone. */
const readers: Record<Conversation['kind'], (id: string) => Promise<void>> = {
  channel: oneAtATime(id => read({ kind: 'channel', id })),
  direct: oneAtATime(id => read({ kind: 'direct', id })),
};

const read = (place: Place): Promise<void> =>
  ignoreFailure(
    api.scheduled(targetOf(place)).then(items => useScheduled.setState({ [place.id]: items })),
    'the list stays as it was',
  );

/** To be called after every change. */
export const refreshScheduled = ({ kind, id }: Place): Promise<void> => readers[kind](id);

/** What waits to be sent in a conversation, kept up to date while the view is there. */
export function useScheduledMessages({ kind, id }: Place): readonly ScheduledMessage[] {
  useEffect(() => {
    const refresh = () => refreshScheduled({ kind, id });
    void refresh();
    return together([
      hearHub({ ScheduledSent: refresh, ScheduledFailed: refresh }),
      subscribeHubReconnected(refresh),
    ]);
  }, [kind, id]);
  return useScheduled(lists => lists[id] ?? NOTHING);
}
