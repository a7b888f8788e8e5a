import type { ChatHubMethods } from '#contract/chatHub.ts';
import type { Arguments } from '#contract/typedHub.ts';
import { ignoreFailure } from '../async.ts';
import { ensureConnected, getHub } from './chatHub.ts';
import { sendReliably } from './retryUntilAnswered.ts';
import { checkConnectionIfSlow } from './supervision.ts';

/** Asks the server for something. It shows here only when the server's own event comes back. */
export type HubCommand<Name extends keyof ChatHubMethods> = (
  ...args: Arguments<ChatHubMethods[Name]>
) => Promise<void>;

/**
 * The failure reaches the caller: over a line that is lost, once one more attempt to connect has failed. `wait` is
 * `replaceConnectionIfSlow` for what must not arrive twice.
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

/** For what must not be forgotten. What a second time would take back, such as a vote, is not to be repeated. */
export const reliableCommand =
  <Name extends keyof ChatHubMethods>(name: Name, mayRepeat = true): HubCommand<Name> =>
  (...args) =>
    sendReliably(() => command(name)(...args), {
      mayRepeat,
      // A failure while the connection stands is the server's answer.
      isAnswer: () => getHub().state === 'Connected',
    });

/** Never fails. */
export const silentCommand =
  <Name extends keyof ChatHubMethods>(name: Name): HubCommand<Name> =>
  (...args) =>
    ignoreFailure(getHub().invoke(name, ...args), 'nothing changes here until the server says so');
