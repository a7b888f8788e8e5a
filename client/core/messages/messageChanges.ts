import type { DirectMessage } from '#contract/chat/direct.ts';
import type { ChannelMessage } from '#contract/chat/messages.ts';
import { createListeners } from '../listeners.ts';
import { type Change, changeMessage, type MessageWithId } from './messageLists.ts';

export type MessageChanges<Message extends MessageWithId> = ReturnType<typeof createMessageChanges<Message>>;

/** Notifies views that show copies of messages when the messages are edited or deleted. */
export function createMessageChanges<Message extends MessageWithId>() {
  const changed = createListeners<[Change<Message>]>();
  const missed = createListeners();
  return {
    notify: changed.emit,
    /** Calls back with each change. Returns a function that unsubscribes. */
    subscribe: changed.add,

    /** Call this when messages may have been edited or deleted without an event. */
    notifyMissed: missed.emit,
    subscribeMissedChanges: missed.add,

    /**
     * Loads messages. The response may be older than changes that arrived live while loading, so those are applied to it.
     */
    async load(request: () => Promise<readonly Message[]>): Promise<readonly Message[]> {
      const newChanges: Change<Message>[] = [];
      const stop = changed.add(change => newChanges.push(change));
      try {
        return newChanges.reduce(changeMessage, await request());
      } finally {
        stop();
      }
    },
  };
}

export const channelChanges = createMessageChanges<ChannelMessage>();
export const directChanges = createMessageChanges<DirectMessage>();
