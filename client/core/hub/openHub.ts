import type { HubConnection } from '@microsoft/signalr';
import type { TypedHub } from '#contract/typedHub.ts';
import { lazyCode } from '../lazy/lazyCode.ts';
import { API_BASE } from '../platform/origins.ts';
import { Failure, UNREACHABLE_TEXT } from '../requests/failure.ts';

/** The hub client is the largest library after React, and the first screen doesn't need it. */
const loadConnection = lazyCode(() => import('./connection.ts'), 'next');

/**
 * Creates a connection to one of the server's hubs without starting it. When it breaks, it reconnects by itself.
 * `retryDelay` returns the pause before the next try, or null to leave the connection closed.
 */
export function openHub<Methods, Events extends Record<keyof Events, readonly unknown[]>>(
  path: `/hubs/${string}`,
  retryDelay: (retriesMade: number) => number | null,
): TypedHub<Methods, Events> {
  /** The library's connection. Null until the first start. */
  let connection: HubConnection | null = null;
  /** The library, while the first start is loading it. */
  let loading: Promise<unknown> | null = null;
  const handlers: ((connection: HubConnection) => void)[] = [];
  const add = (handler: (connection: HubConnection) => void) => {
    if (connection) handler(connection);
    else handlers.push(handler);
  };

  async function startFirst(): Promise<void> {
    const loaded = loadConnection().catch(() => null);
    loading = loaded;
    const open = await loaded;
    const isStopped = loading !== loaded;
    if (!isStopped) loading = null;
    if (!open || isStopped) throw new Failure('unsent', UNREACHABLE_TEXT);
    connection = open(API_BASE + path, retryDelay);
    for (const handler of handlers) handler(connection);
    await connection.start();
  }

  return {
    get state() {
      return connection?.state ?? (loading ? 'Connecting' : 'Disconnected');
    },
    get connectionId() {
      return connection?.connectionId ?? null;
    },
    start: () => (connection ? connection.start() : startFirst()),
    async stop() {
      loading = null;
      await connection?.stop();
    },
    async invoke(name, ...args) {
      if (!connection) throw new Failure('unsent', UNREACHABLE_TEXT);
      return connection.invoke(name, ...args);
    },
    on: (name, listener) => add(hub => hub.on(name, listener)),
    off: (name, listener) => add(hub => hub.off(name, listener)),
    onreconnecting: listener => add(hub => hub.onreconnecting(listener)),
    onreconnected: listener => add(hub => hub.onreconnected(listener)),
    onclose: listener => add(hub => hub.onclose(listener)),
  };
}
