import type { ChatHubEvents } from '#contract/chatHub.ts';
import { getHub } from './chatHub.ts';
import { createEventSubscriber, type EventHandlers } from './eventSubscriber.ts';
import { validateEvent } from './validateEvent.ts';

const subscribe = createEventSubscriber<ChatHubEvents>(validateEvent);

/** Adds handlers for events of the page's hub. Returns a function that removes them. */
export const subscribeHubEvents = (handlers: EventHandlers<ChatHubEvents>): (() => void) =>
  subscribe(getHub(), handlers);
