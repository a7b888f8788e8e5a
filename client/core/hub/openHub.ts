import { HubConnectionBuilder, LogLevel } from '@microsoft/signalr';
import type { TypedHub } from '#contract/typedHub.ts';
import { API_BASE } from '../platform/origins.ts';
import { connectionToken } from '../requests/refresh.ts';
import { ConnectionRequests, socketOptions } from './connectionRequests.ts';

/**
 * A connection to one of the server's hubs, not started yet. When it breaks it reconnects by itself, for ever;
 * `retryDelay` is the wait before a retry, by the number of retries made before it.
 */
export function openHub<Methods, Events extends Record<keyof Events, readonly unknown[]>>(
  path: `/hubs/${string}`,
  retryDelay: (retriesMade: number) => number,
): TypedHub<Methods, Events> {
  return (
    new HubConnectionBuilder()
      .withUrl(API_BASE + path, {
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
      .build()
  );
}
