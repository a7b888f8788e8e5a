import { ignoreFailure } from '../../async.ts';

/** For a command to the hub whose failure shows by itself. */
export const quietly = (command: Promise<unknown>): Promise<void> =>
  ignoreFailure(command, 'nothing changes here until the server says so');
