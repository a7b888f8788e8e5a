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
