import type { ChatHubMethods } from '#contract/chatHub.ts';
import type { Arguments } from '#contract/typedHub.ts';
import { ignoreFailure } from '../async.ts';
import { getHub } from './chatHub.ts';
import { answered } from './supervision.ts';

/** Asks the server for something. It shows here only when the server's own event comes back. */
export type HubCommand<Name extends keyof ChatHubMethods> = (
  ...args: Arguments<ChatHubMethods[Name]>
) => Promise<void>;

/** The failure reaches the caller. */
export const command =
  <Name extends keyof ChatHubMethods>(name: Name): HubCommand<Name> =>
  async (...args) => {
    await answered(getHub().invoke(name, ...args));
  };

/** Never fails. */
export const quietCommand =
  <Name extends keyof ChatHubMethods>(name: Name): HubCommand<Name> =>
  (...args) =>
    ignoreFailure(getHub().invoke(name, ...args), 'nothing changes here until the server says so');
