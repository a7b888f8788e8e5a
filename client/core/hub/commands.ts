import type { ChatHubMethods } from '#contract/chatHub.ts';
import type { Arguments } from '#contract/typedHub.ts';
import { ignoreFailure } from '../async.ts';
import { getHub, startHub } from './chatHub.ts';

/** Sends a command to the server. The change shows only when the server's event arrives. */
export type HubCommand<Name extends keyof ChatHubMethods> = (
  ...args: Arguments<ChatHubMethods[Name]>
) => Promise<void>;

/** Use this for commands whose failure the caller shows. Waits a few seconds for a lost connection, and is sent only once. */
export const command =
  <Name extends keyof ChatHubMethods>(name: Name): HubCommand<Name> =>
  async (...args) => {
    await startHub();
    await getHub().invoke(name, ...args);
  };

/** Use this if a failure doesn't matter. Never rejects. */
export const silentCommand =
  <Name extends keyof ChatHubMethods>(name: Name): HubCommand<Name> =>
  (...args) =>
    ignoreFailure(getHub().invoke(name, ...args), 'nothing changes here until the server confirms it');
