import type { ChatHubMethods } from '#contract/chatHub.ts';
import type { Arguments } from '#contract/typedHub.ts';
import { ignoreFailure } from '../async.ts';
import { getHub, reachHub } from './chatHub.ts';
import { answered } from './supervision.ts';
import { lasting } from './untilAnswered.ts';

/** Asks the server for something. It shows here only when the server's own event comes back. */
export type HubCommand<Name extends keyof ChatHubMethods> = (
  ...args: Arguments<ChatHubMethods[Name]>
) => Promise<void>;

/**
 * The failure reaches the caller: over a line that is lost, once one more attempt to connect has failed. `wait` is
 * `decided` for what must not arrive twice.
 */
export const command =
  <Name extends keyof ChatHubMethods>(
    name: Name,
    wait: (answer: Promise<unknown>) => Promise<unknown> = answered,
  ): HubCommand<Name> =>
  async (...args) => {
    await reachHub();
    await wait(getHub().invoke(name, ...args));
  };

/** For what must not be forgotten. What a second time would take back, such as a vote, is not to be repeated. */
export const lastingCommand =
  <Name extends keyof ChatHubMethods>(name: Name, mayRepeat = true): HubCommand<Name> =>
  (...args) =>
    lasting(() => command(name)(...args), {
      mayRepeat,
      // A failure while the connection stands is the server's answer.
      isAnswer: () => getHub().state === 'Connected',
    });

/** Never fails. */
export const quietCommand =
  <Name extends keyof ChatHubMethods>(name: Name): HubCommand<Name> =>
  (...args) =>
    ignoreFailure(getHub().invoke(name, ...args), 'nothing changes here until the server says so');
