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

/** The pinned messages of those chats whose pins somebody looks at. */
export function createPinnedLists<Message extends MessageWithId>({
  read,
  write,
  request,
  changes,
}: Source<Message>) {
  /** Chats whose pins were asked for: they are loaded, or being loaded. */
  const wanted = new Set<string>();

  // A call while an answer is on its way gets a newer one after it.
  const load = oneAtATime(async chatId => {
    const pins = await changes.load(() => request(chatId));
    write({ ...read(), [chatId]: pins });
  });
  const loadAgain = (chatId: string) =>
    ignoreFailure(
      retryUntilAnswered(() => load(chatId)),
      'the next connection asks again',
    );

  /** Views that still show them ask again; what was on its way may be from before. */
  function forget(): void {
    for (const chatId of wanted) if (read()[chatId]) wanted.delete(chatId);
    write({});
    for (const chatId of wanted) void loadAgain(chatId);
  }

  return {
    /** Fails with the first try, and goes on trying. */
    load(chatId: string): Promise<void> {
      wanted.add(chatId);
      const first = load(chatId);
      first.catch(() => loadAgain(chatId));
      return first;
    },
    /** Something was pinned there, or is no longer. */
    async changed(chatId: string): Promise<void> {
      if (wanted.has(chatId)) await loadAgain(chatId);
    },
    start: () =>
      combineStops([
        changes.hear(change => write(changeInAllLists(read(), change))),
        changes.subscribeMissedChanges(forget),
      ]),
  };
}
