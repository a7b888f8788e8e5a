import type { ChatHubEvents } from '#contract/chatHub.ts';
import { getHub } from './chatHub.ts';
import { createEventSubscriber, type EventHandlers } from './eventSubscriber.ts';
import { validateEvent } from './validateEvent.ts';

const hear = createEventSubscriber<ChatHubEvents>(validateEvent);

/** Hears these events of the page's hub. Gives the function that ends it. */
export const subscribeHubEvents = (handlers: EventHandlers<ChatHubEvents>): (() => void) =>
  hear(getHub(), handlers);
