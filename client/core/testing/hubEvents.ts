import { vi } from 'vitest';
import type { ChatHubEvents } from '#contract/chatHub.ts';
import type { ChatHub } from '../hub/chatHub.ts';

/** For events that the local server has no reason to send: gives what tells them to every handler added after this. */
export function tellHandlersOf(hub: ChatHub) {
  const handlers = new Map<string, (...args: never[]) => void>();
  vi.spyOn(hub, 'on').mockImplementation((event, handler) => {
    handlers.set(event, handler as (...args: never[]) => void);
  });
  return <Event extends keyof ChatHubEvents>(event: Event, ...args: ChatHubEvents[Event]) =>
    handlers.get(event)?.(...(args as unknown as never[]));
}

type Receiver = { onreceive: ((data: string) => void) | null };

/** Holds back what the server tells, as a stalled line does, until `deliver` hands it over all at once. */
export function stall(hub: ChatHub) {
  const held: string[] = [];
  const { transport } = (hub as unknown as { connection: { transport?: Receiver } }).connection;
  const receive = transport?.onreceive;
  if (transport) transport.onreceive = data => held.push(data);
  return {
    held,
    deliver() {
      if (transport && receive) transport.onreceive = receive;
      receive?.(held.join(''));
    },
  };
}
