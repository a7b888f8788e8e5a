import { HubConnection } from '@microsoft/signalr';
import { vi } from 'vitest';
import type { ChatHubEvents, ChatHubMethods } from '#contract/chatHub.ts';
import type { ChatHub } from '../hub/chatHub.ts';
import { Failure } from '../requests/failure.ts';

/** For events that the local server has no reason to send: gives what tells them to every handler added after this. */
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
 * Holds back what the server tells, as a stalled line does, until `deliver` hands it over all at once. What a connection held
 * that has ended meanwhile is lost.
 */
export function delayEvents(hub: ChatHub) {
  const held: string[] = [];
  const connection = connectionBehind(hub);
  const transport = connection?.transport;
  // Of two at once, the first one holds all, so that everything stays in order.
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

/** The library's own connection shows itself only to what is called on it. */
function connectionBehind(hub: ChatHub) {
  const called = vi.spyOn(HubConnection.prototype, 'off');
  hub.off('CallBusy', () => undefined);
  const [own] = called.mock.contexts as unknown as { connection: { transport?: Receiver } }[];
  called.mockRestore();
  return own?.connection;
}

/** The server does nothing at the calls that `isFailing` picks, while all else is alive. `fail` is its answer. */
export function failCalls(
  hub: ChatHub,
  isFailing: (method: keyof ChatHubMethods) => boolean,
  fail: () => Promise<never> = () => Promise.reject(new Failure('unknown', '')),
): void {
  const invoke = hub.invoke.bind(hub);
  hub.invoke = async (name, ...args) => (isFailing(name) ? fail() : invoke(name, ...args));
}
