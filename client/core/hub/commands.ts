import type { ChatHubMethods } from '#contract/chatHub.ts';
import type { Arguments } from '#contract/typedHub.ts';
import { ignoreFailure } from '../async.ts';
import { fateOf } from '../requests/failure.ts';
import { getHub, nextUp, reachHub } from './chatHub.ts';
import { holdPage } from './holdPage.ts';
import { answered } from './supervision.ts';

/** Asks the server for something. It shows here only when the server's own event comes back. */
export type HubCommand<Name extends keyof ChatHubMethods> = (
  ...args: Arguments<ChatHubMethods[Name]>
) => Promise<void>;

/** The failure reaches the caller: over a line that is lost, once one more attempt to connect has failed. */
export const command =
  <Name extends keyof ChatHubMethods>(name: Name): HubCommand<Name> =>
  async (...args) => {
    await reachHub();
    await answered(getHub().invoke(name, ...args));
  };

/**
 * For what must not be forgotten: when the connection dies before the answer, or is away, it is done as soon as there is a
 * new one. Fails only when the server refuses. What a second time would take back, such as a vote, is not repeated once it
 * may have arrived: then it fails too.
 */
export const lastingCommand =
  <Name extends keyof ChatHubMethods>(name: Name, mayRepeat = true): HubCommand<Name> =>
  (...args) =>
    holdPage(untilTold(name, mayRepeat, args));

async function untilTold<Name extends keyof ChatHubMethods>(
  name: Name,
  mayRepeat: boolean,
  args: Arguments<ChatHubMethods[Name]>,
): Promise<void> {
  const hub = getHub();
  for (let mayHaveWorked = false; ; ) {
    try {
      await answered(hub.invoke(name, ...args));
      return;
    } catch (error) {
      if (hub.state === 'Connected') {
        // Then there is nothing left to do.
        if (mayHaveWorked) return;
        throw error;
      }
      const isSent = fateOf(error) !== 'unsent';
      if (isSent && !mayRepeat) throw error;
      mayHaveWorked ||= isSent;
      await nextUp();
      // Somebody has signed out.
      if (getHub() !== hub) return;
    }
  }
}

/** Never fails. */
export const quietCommand =
  <Name extends keyof ChatHubMethods>(name: Name): HubCommand<Name> =>
  (...args) =>
    ignoreFailure(getHub().invoke(name, ...args), 'nothing changes here until the server says so');
