import { createLatestCheck } from '../async.ts';
import { type RetryOptions, retryUntilAnswered } from '../hub/retryUntilAnswered.ts';
import { combineStops } from '../listeners.ts';
import type { MessageChanges } from './messageChanges.ts';
import { changeMessage, type MessageWithId } from './messageLists.ts';

type Copies<Message extends MessageWithId> = {
  readonly changes: MessageChanges<Message>;
  /** If it tries again by itself, the tries tell how long. */
  readonly load: (tries: RetryOptions) => Promise<readonly Message[]>;
  /** Null when they could not be loaded. */
  readonly show: (messages: readonly Message[] | null) => void;
};

/**
 * Messages that stand outside their conversation, such as found ones or a thread. What is edited or deleted there is so
 * here, and they are loaded again when some of that may have been missed. Gives the function that ends it.
 */
export function followCopies<Message extends MessageWithId>({
  changes,
  load,
  show,
}: Copies<Message>): () => void {
  const begin = createLatestCheck();
  let copies: readonly Message[] | null = null;
  function take(next: readonly Message[] | null): void {
    copies = next;
    show(next);
  }
  async function ask(request: typeof load): Promise<void> {
    const isWanted = begin();
    const loaded = await changes.load(() => request({ isWanted })).catch(() => copies);
    if (isWanted()) take(loaded);
  }
  void ask(load);
  return combineStops([
    changes.hear(change => {
      const changed = copies && changeMessage(copies, change);
      if (changed !== copies) take(changed);
    }),
    // A shown message may have been deleted: with a single lost answer it would stay.
    changes.subscribeMissedChanges(() => ask(tries => retryUntilAnswered(() => load(tries), tries))),
    begin,
  ]);
}
