import type { ChatHubEvents } from '#contract/chatHub.ts';
import { getHub } from './chatHub.ts';
import { type EventHandlers, eventsOf } from './hearEvents.ts';
import { validEvent } from './validEvent.ts';

const hear = eventsOf<ChatHubEvents>(validEvent);

/** Hears these events of the page's hub. Gives the function that ends it. */
export const hearHub = (handlers: EventHandlers<ChatHubEvents>): (() => void) => hear(getHub(), handlers);
