import { HubConnection } from '@microsoft/signalr';
import { vi } from 'vitest';
import type { ChatHubEvents, ChatHubMethods } from '#contract/chatHub.ts';
import type { ChatHub } from '../hub/chatHub.ts';
import { Failure } from '../requests/failure.ts';

/**
 * For events that the local server has no reason to send. Returns a function that passes an event to the handlers that
 * were added after this call.
 */
export function captureHandlers(hub: ChatHub) {
  const handlers = new Map<string, (...args: never[]) => void>();
  vi.spyOn(hub, 'on').mockImplementation((event, handler) => {
    handlers.set(event, handler as (...args: never[]) => void);
  });
  return <Event extends keyof ChatHubEvents>(event: Event, ...args: ChatHubEvents[Event]) =>
    handlers.get(event)?.(...(args as unknown as never[]));
}

type Receiver = { onreceive: ((data: string) => void) | null };

const stalled = new WeakSet<Receiver>();

/**
 * Delays the server's events, as on a stalled connection, until `deliver` passes them on together. If the connection has
 * ended by then, they are lost.
 */
export function delayEvents(hub: ChatHub) {
  const held: string[] = [];
  const connection = connectionBehind(hub);
  const transport = connection?.transport;
  // If events are already being delayed, the first call keeps all of them, so that they stay in order.
  const receive = transport && !stalled.has(transport) ? transport.onreceive : null;
  if (transport && receive) {
    stalled.add(transport);
    transport.onreceive = data => held.push(data);
  }
  return {
    held,
    deliver() {
      if (!transport || !receive || connection?.transport !== transport) return;
      stalled.delete(transport);
      transport.onreceive = receive;
      if (held.length > 0) receive(held.join(''));
    },
  };
}

/** Returns the library's own connection. The only way to get it is to spy on a call of its methods. */
function connectionBehind(hub: ChatHub) {
  const called = vi.spyOn(HubConnection.prototype, 'off');
  hub.off('CallBusy', () => undefined);
  const [own] = called.mock.contexts as unknown as { connection: { transport?: Receiver } }[];
  called.mockRestore();
  return own?.connection;
}

/** Makes calls of a method fail if `isFailing` returns true for it. `fail` returns the failure. */
export function failCalls(
  hub: ChatHub,
  isFailing: (method: keyof ChatHubMethods) => boolean,
  fail: () => Promise<never> = () => Promise.reject(new Failure('unknown', '')),
): void {
  const invoke = hub.invoke.bind(hub);
  hub.invoke = async (name, ...args) => (isFailing(name) ? fail() : invoke(name, ...args));
}
