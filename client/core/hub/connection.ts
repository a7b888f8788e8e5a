import { type HubConnection, HubConnectionBuilder, LogLevel } from '@microsoft/signalr';
import { withTimeout } from '../async.ts';
import { Failure, UNREACHABLE_TEXT } from '../requests/failure.ts';
import { connectionToken } from '../requests/session/refresh.ts';
import { ConnectionRequests, socketOptions } from './connectionRequests.ts';

/** Creates the library's connection for `openHub`, which explains `retryDelay`. */
export default (address: string, retryDelay: (retriesMade: number) => number | null): HubConnection =>
  typedFailures(
    new HubConnectionBuilder()
      .withUrl(address, {
        accessTokenFactory: connectionToken,
        httpClient: new ConnectionRequests(),
        ...socketOptions(),
      })
      .withAutomaticReconnect({
        nextRetryDelayInMilliseconds: ({ previousRetryCount }) => retryDelay(previousRetryCount),
      })
      .withKeepAliveInterval(10_000)
      .withServerTimeout(30_000)
      // At lower levels, the library logs the socket's address, which contains the access token.
      .configureLogging(LogLevel.Warning)
      .build(),
  );

/** After this long without a response, a request fails, even if the server answers others. */
const REQUEST_TIMEOUT_MS = 30_000;

/**
 * Makes a connection reject with a `Failure`. Only the library's error text shows whether the server refused, and no
 * other code reads that text.
 */
export function typedFailures<
  Hub extends Pick<HubConnection, 'invoke' | 'start'> & { readonly state: string },
>(hub: Hub): Hub {
  const invoke = hub.invoke.bind(hub);
  const start = hub.start.bind(hub);
  hub.start = () =>
    start().catch(cause => {
      throw new Failure('unsent', UNREACHABLE_TEXT, 0, cause);
    });
  hub.invoke = async (name, ...args) => {
    try {
      return await withTimeout(REQUEST_TIMEOUT_MS, invoke(name, ...args));
    } catch (cause) {
      const [, text] = /HubException: (.*)/s.exec(String(cause)) ?? [];
      if (text !== undefined) throw new Failure('refused', text, 0, cause);
      // If the hub is still connected, the server has answered with an error, and the call may have worked in part.
      const isAnswered = hub.state === 'Connected';
      // Only this text proves that the call wasn't sent. While the hub is connecting, a call may still reach the server.
      const isUnsent = String(cause).includes("not in the 'Connected' State");
      throw new Failure(isUnsent ? 'unsent' : 'unknown', isAnswered ? '' : UNREACHABLE_TEXT, 0, cause);
    }
  };
  return hub;
}
