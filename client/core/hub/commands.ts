import type { ChatHubMethods } from '#contract/chatHub.ts';
import type { Arguments } from '#contract/typedHub.ts';
import { ignoreFailure } from '../async.ts';
import { getFailureKind, isRefused } from '../requests/failure.ts';
import { ensureConnected, getHub, waitForConnection } from './chatHub.ts';
import { checkConnectionIfSlow } from './supervision.ts';

/** Sends a command to the server. The change shows only when the server's event arrives. */
export type HubCommand<Name extends keyof ChatHubMethods> = (
  ...args: Arguments<ChatHubMethods[Name]>
) => Promise<void>;

/**
 * Use this for commands whose failure the caller shows. While offline, waits for one more attempt to connect, and then
 * rejects. Pass `replaceConnectionIfSlow` as `wait` for a command that must not arrive twice.
 */
export const command =
  <Name extends keyof ChatHubMethods>(
    name: Name,
    wait: (answer: Promise<unknown>) => Promise<unknown> = checkConnectionIfSlow,
  ): HubCommand<Name> =>
  async (...args) => {
    await ensureConnected();
    await wait(getHub().invoke(name, ...args));
  };

/**
 * Use this for a change that must not get lost. If the connection is lost before the response, sends the change again on
 * reconnect. Rejects if the server refuses or takes too long, and after a sign-out. Pass false for `mayRepeat` if sending
 * the change twice could undo it, as with a vote. Then a lost response rejects, too.
 */
export const reliableCommand =
  <Name extends keyof ChatHubMethods>(name: Name, mayRepeat = true): HubCommand<Name> =>
  (...args) =>
    sendAcrossConnections(() => command(name)(...args), mayRepeat);

async function sendAcrossConnections(change: () => Promise<void>, mayRepeat: boolean): Promise<void> {
  const hub = getHub();
  for (let mayHaveWorked = false; ; ) {
    try {
      return await change();
    } catch (failure) {
      // If the first try may have worked, a refusal of the second counts as success.
      if (mayHaveWorked && isRefused(failure)) return;
      const isSent = getFailureKind(failure) !== 'unsent';
      // If the hub is still connected, the server has failed or takes too long, and trying again would not help.
      if (isRefused(failure) || hub.state === 'Connected' || (isSent && !mayRepeat)) throw failure;
      mayHaveWorked ||= isSent;
      await waitForConnection();
      // The user has signed out.
      if (getHub() !== hub) throw failure;
    }
  }
}

/** Use this if a failure doesn't matter. Never rejects. */
export const silentCommand =
  <Name extends keyof ChatHubMethods>(name: Name): HubCommand<Name> =>
  (...args) =>
    ignoreFailure(getHub().invoke(name, ...args), 'nothing changes here until the server confirms it');
