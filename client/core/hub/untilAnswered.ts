import { wait } from '../async.ts';
import { isRefused } from '../requests/failure.ts';
import { getHub, nextUp } from './chatHub.ts';
import { holdPage } from './holdPage.ts';

const FIRST_PAUSE_MS = 1_000;
const LONGEST_PAUSE_MS = 30_000;

/**
 * Makes a request until the server answers. Only for what may be done twice. Fails when the server refuses, and when the
 * live connection is lost: at its return everybody asks anew. Without this, a single lost answer would leave something
 * missing while all seems well. Whoever waits for it can hear of every try that has failed.
 */
export async function untilAnswered<Answer>(
  request: () => Promise<Answer>,
  onFailure?: () => unknown,
): Promise<Answer> {
  for (let pause = FIRST_PAUSE_MS; ; pause = Math.min(2 * pause, LONGEST_PAUSE_MS)) {
    try {
      return await request();
    } catch (error) {
      onFailure?.();
      const isLive = () => getHub().state === 'Connected';
      if (isRefused(error) || !isLive()) throw error;
      await wait(pause);
      if (!isLive()) throw error;
    }
  }
}

/** The same for what must not be forgotten: it goes on at the next connection, and fails only when the server refuses. */
export const lastingRequest = <Answer>(request: () => Promise<Answer>): Promise<Answer> =>
  holdPage(acrossConnections(request));

async function acrossConnections<Answer>(request: () => Promise<Answer>): Promise<Answer> {
  for (;;) {
    try {
      return await untilAnswered(request);
    } catch (error) {
      if (isRefused(error)) throw error;
      const hub = getHub();
      if (hub.state !== 'Connected') await nextUp();
      // Somebody has signed out.
      if (getHub() !== hub) throw error;
    }
  }
}
