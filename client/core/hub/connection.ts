import { type HubConnection, HubConnectionBuilder, LogLevel } from '@microsoft/signalr';
import { Failure, UNREACHABLE_TEXT } from '../requests/failure.ts';
import { connectionToken } from '../requests/session/refresh.ts';
import { ConnectionRequests, socketOptions } from './connectionRequests.ts';

/**
 * The library's connection to a hub, not started yet. When it breaks it reconnects by itself; `retryDelay` is the wait
 * before a retry, by the number of retries made before it, or null to leave it closed.
 */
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
      // Below warnings it would log the socket's address, which carries the access token.
      .configureLogging(LogLevel.Warning)
      .build(),
  );

/** The library marks failures of the server only by the error's text. That is read here and nowhere else. */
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
      return await invoke(name, ...args);
    } catch (cause) {
      const [, words] = /HubException: (.*)/s.exec(String(cause)) ?? [];
      if (words !== undefined) throw new Failure('refused', words, 0, cause);
      // While the connection stands, this is the server's answer: it failed while carrying out the call, which may have
      // worked in part.
      const isAnswered = hub.state === 'Connected';
      // A call that is made while it connects may still be sent once it is up.
      const isUnsent = String(cause).includes("not in the 'Connected' State");
      throw new Failure(isUnsent ? 'unsent' : 'unknown', isAnswered ? '' : UNREACHABLE_TEXT, 0, cause);
    }
  };
  return hub;
}
