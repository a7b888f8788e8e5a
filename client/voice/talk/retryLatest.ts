import { createLatestCheck } from '#core/async.ts';
import { retryUntilAnswered } from '#core/hub/retryUntilAnswered.ts';

/**
 * Returns a function that sends the user's current state to others. Repeats it until the server has received it or the
 * function is called again. `send` reads the state again each time.
 */
export function retryLatest(isOver: () => boolean, send: () => Promise<unknown> | undefined) {
  const start = createLatestCheck();
  return (): Promise<unknown> => {
    const isLatest = start();
    return retryUntilAnswered(async () => !isOver() && isLatest() && (await send()));
  };
}
