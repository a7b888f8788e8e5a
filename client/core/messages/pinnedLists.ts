import { ignoreFailure, oneAtATime } from '../async.ts';
import { combineStops } from '../listeners.ts';
import type { MessageChanges } from './messageChanges.ts';
import { changeInAllLists, type Histories, type MessageWithId } from './messageLists.ts';

type Pins<Message> = Histories<Message>['lists'];

type Source<Message extends MessageWithId> = {
  readonly read: () => Pins<Message>;
  readonly write: (pins: Pins<Message>) => void;
  readonly request: (chatId: string) => Promise<readonly Message[]>;
  readonly changes: MessageChanges<Message>;
};

/** The pinned messages of chats whose pins the user has opened. */
export function createPinnedLists<Message extends MessageWithId>({
  read,
  write,
  request,
  changes,
}: Source<Message>) {
  // A call while loading starts another request afterwards.
  const load = oneAtATime(async chatId => {
    const pins = await changes.load(() => request(chatId));
    write({ ...read(), [chatId]: pins });
  });
  return {
    load,
    /** Call this when a message was pinned or unpinned. */
    async refresh(chatId: string): Promise<void> {
      if (read()[chatId]) await ignoreFailure(load(chatId), 'the pins are loaded again on reconnect');
    },
    start: () =>
      combineStops([
        changes.subscribe(change => write(changeInAllLists(read(), change))),
        // Views that show pins load them again.
        changes.subscribeMissedChanges(() => write({})),
      ]),
  };
}
