import type { ServerHubEvents } from './places/servers.ts';
import type { DirectHubEvents, DirectHubMethods } from './talk/direct.ts';
import type { MessageHubEvents, MessageHubMethods } from './talk/messages.ts';

/** Everything the client may ask of `/hubs/chat`, with arguments in the order they are sent. */
export type ChatHubMethods = MessageHubMethods & DirectHubMethods;

/** Everything `/hubs/chat` tells the client, with what each event carries. */
export type ChatHubEvents = MessageHubEvents & DirectHubEvents & ServerHubEvents;
