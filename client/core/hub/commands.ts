import type { ChatHubMethods } from '#contract/chatHub.ts';
import type { Arguments } from '#contract/typedHub.ts';
import { ignoreFailure } from '../async.ts';
import { ensureConnected, getHub } from './chatHub.ts';
import { sendReliably } from './retryUntilAnswered.ts';
import { checkConnectionIfSlow } from './supervision.ts';

/** Sends a command to the server. The change shows only when the server's event arrives. */
export type HubCommand<Name extends keyof ChatHubMethods> = (
  ...args: Arguments<ChatHubMethods[Name]>
) => Promise<void>;

/**
 * Use this for commands whose failure the caller shows. If the connection is lost, it rejects after one more attempt to
 * connect. Pass `replaceConnectionIfSlow` as `wait` for a command that must not arrive twice.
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
 * Use this for a change that must not be forgotten. Pass false for `mayRepeat` if a second time
 * would undo it, such as a vote.
 */
export const reliableCommand =
  <Name extends keyof ChatHubMethods>(name: Name, mayRepeat = true): HubCommand<Name> =>
  (...args) =>
    sendReliably(() => command(name)(...args), {
      mayRepeat,
      // While connected, a failure is the server's answer.
      isAnswer: () => getHub().state === 'Connected',
    });

/** Use this if a failure doesn't matter. Never rejects. */
export const silentCommand =
  <Name extends keyof ChatHubMethods>(name: Name): HubCommand<Name> =>
  (...args) =>
    ignoreFailure(getHub().invoke(name, ...args), 'nothing changes here until the server confirms it');
