/*
 * Declares the calls that list, create, edit, start and end a server's events, and the hub
 * messages about them. Creating and listing need a server id, while the calls for an existing
 * event need only the event's id. Apart from deletion, each change answers with the event as a
 * `ServerEvent`, so the caller can show the result without another request. The hub messages carry
 * far less than that.
 */
import { del, get, patch, post } from '../endpoint.ts';
import { NAMED, optional } from '../model.ts';
import { serverPath } from '../pathArgs.ts';
import { PERSON, type PublicUser } from '../people/session.ts';

export type EventLocationType = 'Voice' | 'External';
export type EventFrequency = 'DoesNotRepeat' | 'Weekly' | 'Biweekly' | 'Monthly';

/**
 * Creating and editing both take this whole type, so an edit has to supply the unchanged fields
 * too. The compiler doesn't tie `locationType` to `channelId` or `externalLocation`: a `Voice`
 * event with a null channel still compiles.
 */
export type ServerEventInput = {
  readonly name: string;
  readonly description: string | null;
  readonly locationType: EventLocationType;
  /** Id of the voice channel, for `Voice` events. */
  readonly channelId: string | null;
  /** The location, for `External` events. */
  readonly externalLocation: string | null;
  readonly startTime: string;
  readonly frequency: EventFrequency;
  readonly coverImageUrl: string | null;
};

export type ServerEvent = ServerEventInput & {
  readonly id: string;
  readonly serverId: string;
  readonly channelName: string | null;
  /** Events that have ended or were cancelled are no longer shown. */
  readonly status: 'Scheduled' | 'Active' | 'Ended' | 'Cancelled';
  readonly createdAt: string;
  readonly creator: PublicUser;
  readonly interestedCount: number;
  readonly isInterested: boolean;
  readonly interested: readonly PublicUser[];
};

/**
 * Shared by the list, the single event and the results of changes, so an edit here affects them
 * all.
 */
const EVENT = {
  ...NAMED,
  startTime: 'time',
  creator: PERSON,
  coverImageUrl: 'text or null',
  channelName: 'name or null',
  interestedCount: 'number or 0',
  interested: optional([PERSON]),
} as const;

const eventPath = (eventId: string) => ({ path: { eventId } });

/**
 * `setEventInterest` sends the wanted state instead of toggling it, so `false` withdraws the
 * interest.
 */
export const eventEndpoints = {
  serverEvents: get('/api/servers/{serverId}/events', serverPath).answers<readonly ServerEvent[]>([EVENT]),
  createEvent: post('/api/servers/{serverId}/events', (serverId: string, input: ServerEventInput) => ({
    path: { serverId },
    body: input,
  })).answers<ServerEvent>(EVENT),
  getEvent: get('/api/events/{eventId}', eventPath).answers<ServerEvent>(EVENT),
  updateEvent: patch('/api/events/{eventId}', (eventId: string, input: ServerEventInput) => ({
    path: { eventId },
    body: input,
  })).answers<ServerEvent>(EVENT),
  deleteEvent: del('/api/events/{eventId}', eventPath),
  setEventInterest: post('/api/events/{eventId}/interest', (eventId: string, interested: boolean) => ({
    path: { eventId },
    body: { interested },
  })).answers<ServerEvent>(EVENT),
  startEvent: post('/api/events/{eventId}/start', eventPath).answers<ServerEvent>(EVENT),
  endEvent: post('/api/events/{eventId}/end', eventPath).answers<ServerEvent>(EVENT),
};

export type EventAlertPayload = {
  readonly serverId: string;
  /** `created`, `startingSoon`, or any other value if the event has started. */
  readonly kind: string;
  readonly name: string;
  /** Empty if unknown. */
  readonly locationName: string;
};

export type EventHubEvents = {
  /**
   * Names only the server, so a listener needs `serverEvents` to find out what changed.
   */
  EventsChanged: [change: { readonly serverId: string }];
  EventAlert: [alert: EventAlertPayload];
};
