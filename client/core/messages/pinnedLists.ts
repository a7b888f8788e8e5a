import { ignoreFailure, oneAtATime } from '../async.ts';
import { retryUntilAnswered } from '../hub/retryUntilAnswered.ts';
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
  /** Chats whose pins are loaded or loading. */
  const requested = new Set<string>();

  // A call while loading starts another request afterwards.
  const load = oneAtATime(async chatId => {
    const pins = await changes.load(() => request(chatId));
    write({ ...read(), [chatId]: pins });
  });
  const reload = (chatId: string) =>
    ignoreFailure(
      retryUntilAnswered(() => load(chatId)),
      'the pins are loaded again on reconnect',
    );

  /**
   * Drops all loaded pins. Views that show them load them again. Pins that are still loading may be outdated, so they
   * are requested again here.
   */
  function dropAll(): void {
    for (const chatId of requested) if (read()[chatId]) requested.delete(chatId);
    write({});
    for (const chatId of requested) void reload(chatId);
  }

  return {
    /** Rejects if the first try fails, but continues to retry. */
    load(chatId: string): Promise<void> {
      requested.add(chatId);
      const first = load(chatId);
      first.catch(() => reload(chatId));
      return first;
    },
    /** Call this when a message was pinned or unpinned. */
    async refresh(chatId: string): Promise<void> {
      if (requested.has(chatId)) await reload(chatId);
    },
    start: () =>
      combineStops([
        changes.subscribe(change => write(changeInAllLists(read(), change))),
        changes.subscribeMissedChanges(dropAll),
      ]),
  };
}
