import { createLatestCheck } from '#core/async.ts';
import { retryUntilAnswered } from '#core/hub/retryUntilAnswered.ts';

/**
 * Returns a function that sends the user's state to others. It retries until the server has received the state, or until it
 * is called again. `send` must read the current state each time.
 */
export function retryLatest(isOver: () => boolean, send: () => Promise<unknown> | undefined) {
  const start = createLatestCheck();
  return (): Promise<unknown> => {
    const isLatest = start();
    return retryUntilAnswered(async () => !isOver() && isLatest() && (await send()));
  };
}
