import { latestOnly } from '#core/async.ts';
import { untilAnswered } from '#core/hub/untilAnswered.ts';

/**
 * What the others would miss about the user: told again until the server has taken it, or something newer is told. `send`
 * says what holds by then.
 */
export function telling(isOver: () => boolean, send: () => Promise<unknown> | undefined) {
  const begin = latestOnly();
  return (): Promise<unknown> => {
    const isLatest = begin();
    return untilAnswered(async () => !isOver() && isLatest() && (await send()));
  };
}
