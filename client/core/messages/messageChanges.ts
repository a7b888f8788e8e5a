import type { DirectMessage } from '#contract/chat/direct.ts';
import type { ChannelMessage } from '#contract/chat/messages.ts';
import { createListeners } from '../listeners.ts';
import { type Change, changeMessage, type MessageWithId } from './messageLists.ts';

export type MessageChanges<Message extends MessageWithId> = ReturnType<typeof createMessageChanges<Message>>;

/** Tells views that show copies of messages when those are edited or deleted. */
export function createMessageChanges<Message extends MessageWithId>() {
  const heard = createListeners<[Change<Message>]>();
  const missed = createListeners();
  return {
    tell: heard.call,
    /** Calls back with each change. Gives the function that stops it. */
    hear: heard.add,

    /** Any message may have been edited or deleted without an event. */
    tellMissed: missed.call,
    subscribeMissedChanges: missed.add,

    /** Loads messages. The answer may be older than changes that came live meanwhile: those are applied to it. */
    async load(request: () => Promise<readonly Message[]>): Promise<readonly Message[]> {
      const meanwhile: Change<Message>[] = [];
      const stop = heard.add(change => meanwhile.push(change));
      try {
        return meanwhile.reduce(changeMessage, await request());
      } finally {
        stop();
      }
    },
  };
}

export const channelChanges = createMessageChanges<ChannelMessage>();
export const directChanges = createMessageChanges<DirectMessage>();
