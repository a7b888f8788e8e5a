import type { ChatHubEvents } from '#contract/chatHub.ts';
import { getHub } from './chatHub.ts';
import { type EventHandlers, hearEvents } from './hearEvents.ts';
import { validEvent } from './validEvent.ts';

/** Hears these events of the page's hub. Gives the function that ends it. */
export const hearHub = (handlers: EventHandlers<ChatHubEvents>): (() => void) =>
  hearEvents(getHub(), validEvent, handlers);
