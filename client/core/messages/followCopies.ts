import { createLatestCheck } from '../async.ts';
import { type RetryOptions, retryUntilAnswered } from '../hub/retryUntilAnswered.ts';
import { combineStops } from '../listeners.ts';
import type { MessageChanges } from './messageChanges.ts';
import { changeMessage, type MessageWithId } from './messageLists.ts';

type Copies<Message extends MessageWithId> = {
  readonly changes: MessageChanges<Message>;
  /** Loads the messages. If this retries by itself, it must stop when `isWanted` returns false. */
  readonly load: (options: RetryOptions) => Promise<readonly Message[]>;
  /** Called with null if the messages could not be loaded. */
  readonly show: (messages: readonly Message[] | null) => void;
};

/**
 * Keeps messages up to date that are shown outside their conversation, such as search results or a thread.
 * Edits and deletions are applied to them. If some may have been missed, the messages are loaded again. Returns
 * a function that stops it.
 */
export function followCopies<Message extends MessageWithId>({
  changes,
  load,
  show,
}: Copies<Message>): () => void {
  const startRequest = createLatestCheck();
  let copies: readonly Message[] | null = null;
  function update(next: readonly Message[] | null): void {
    copies = next;
    show(next);
  }
  async function request(send: typeof load): Promise<void> {
    const isWanted = startRequest();
    const loaded = await changes.load(() => send({ isWanted })).catch(() => copies);
    if (isWanted()) update(loaded);
  }
  void request(load);
  return combineStops([
    changes.subscribe(change => {
      const changed = copies && changeMessage(copies, change);
      if (changed !== copies) update(changed);
    }),
    // Retry until the server answers: after a single lost response, a deleted message would stay on screen.
    changes.subscribeMissedChanges(() =>
      request(options => retryUntilAnswered(() => load(options), options)),
    ),
    // The response to a running request is then ignored.
    startRequest,
  ]);
}
