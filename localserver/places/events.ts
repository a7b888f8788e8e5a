import { randomUUID } from 'node:crypto';
import type {
  EventFrequency,
  eventEndpoints,
  ServerEvent,
  ServerEventInput,
} from '#contract/places/events.ts';
import { type Check, flag, moment, oneOf, orNull, Refusal, record, text } from '../checks.ts';
import type { Account, House, StoredEvent, StoredServer } from '../house.ts';
import { accountById, publicUser } from '../people/directory.ts';
import type { Handlers } from '../web/handlers.ts';
import { may, serverFor, serverToChange } from './membership.ts';

const SOON_MS = 15 * 60_000;

const eventCheck: Check<ServerEventInput> = record({
  name: text(100),
  description: orNull(text(1000)),
  locationType: oneOf('Voice', 'External'),
  channelId: orNull(text()),
  externalLocation: orNull(text(256)),
  startTime: moment,
  frequency: oneOf('DoesNotRepeat', 'Weekly', 'Biweekly', 'Monthly'),
  coverImageUrl: orNull(text(500)),
});

const channelName = ({ servers }: House, { serverId, channelId }: StoredEvent) =>
  servers.get(serverId)?.channels.get(channelId ?? '')?.name ?? null;

function seenBy(house: House, { id }: Account, event: StoredEvent): ServerEvent {
  const { creatorId, interested, isAnnounced, ...given } = event;
  return {
    ...given,
    channelName: channelName(house, event),
    creator: publicUser(accountById(house, creatorId)),
    interestedCount: interested.size,
    isInterested: interested.has(id),
    interested: [...interested].map(userId => publicUser(accountById(house, userId))),
  };
}

function tellChanged({ hub, servers }: House, { serverId }: StoredEvent) {
  hub.tellPeople(servers.get(serverId)?.members.keys() ?? [], 'EventsChanged', { serverId });
}

function alert(house: House, event: StoredEvent, kind: string) {
  const { serverId, name, externalLocation } = event;
  const locationName = channelName(house, event) ?? externalLocation ?? '';
  const members = house.servers.get(serverId)?.members.keys() ?? [];
  house.hub.tellPeople(members, 'EventAlert', { serverId, kind, name, locationName });
}

function start(house: House, event: StoredEvent) {
  event.status = 'Active';
  tellChanged(house, event);
  alert(house, event, 'started');
}

/** Starts events whose time has come, and says shortly before that they will start. */
export function startDueEvents(house: House, now: number) {
  for (const event of house.events.values()) {
    if (event.status !== 'Scheduled') continue;
    const startsIn = Date.parse(event.startTime) - now;
    if (startsIn <= 0) {
      start(house, event);
    } else if (startsIn <= SOON_MS && !event.isAnnounced) {
      event.isAnnounced = true;
      alert(house, event, 'startingSoon');
    }
  }
}

/** When a repeated event takes place again. */
export function nextStart(startTime: string, frequency: EventFrequency): string | undefined {
  const next = new Date(startTime);
  if (frequency === 'DoesNotRepeat') return undefined;
  if (frequency === 'Monthly') next.setMonth(next.getMonth() + 1);
  else next.setDate(next.getDate() + (frequency === 'Weekly' ? 7 : 14));
  return next.toISOString();
}

export function addEvent(
  house: House,
  server: StoredServer,
  creatorId: string,
  input: ServerEventInput,
): StoredEvent {
  const event: StoredEvent = {
    ...input,
    id: randomUUID(),
    serverId: server.info.id,
    createdAt: new Date().toISOString(),
    status: 'Scheduled',
    creatorId,
    interested: new Set([creatorId]),
    isAnnounced: false,
  };
  house.events.set(event.id, event);
  return event;
}

function eventFor(house: House, user: Account, eventId: string): StoredEvent {
  const event = house.events.get(eventId);
  if (!event) throw new Refusal(404, 'That event was cancelled.');
  serverFor(house, user, event.serverId);
  return event;
}

/** The event, for its creator and for those who manage the server's events. */
function eventToChange(house: House, user: Account, eventId: string): StoredEvent {
  const event = eventFor(house, user, eventId);
  const server = serverFor(house, user, event.serverId);
  if (event.creatorId !== user.id && !may(server, user.id, 'ManageEvents')) {
    throw new Refusal(403, 'You may not change this event.');
  }
  return event;
}

export const eventHandlers = {
  serverEvents({ house, user, path }) {
    serverFor(house, user, path.serverId);
    return [...house.events.values()]
      .filter(
        ({ serverId, status }) =>
          serverId === path.serverId && (status === 'Scheduled' || status === 'Active'),
      )
      .sort((one, other) => one.startTime.localeCompare(other.startTime))
      .map(event => seenBy(house, user, event));
  },

  createEvent({ house, user, path, body }) {
    const server = serverToChange(house, user, path.serverId, 'CreateEvents');
    const event = addEvent(house, server, user.id, body(eventCheck));
    tellChanged(house, event);
    alert(house, event, 'created');
    return seenBy(house, user, event);
  },

  getEvent: ({ house, user, path }) => seenBy(house, user, eventFor(house, user, path.eventId)),

  updateEvent({ house, user, path, body }) {
    const event = { ...eventToChange(house, user, path.eventId), ...body(eventCheck), isAnnounced: false };
    house.events.set(event.id, event);
    tellChanged(house, event);
    return seenBy(house, user, event);
  },

  deleteEvent({ house, user, path }) {
    const event = eventToChange(house, user, path.eventId);
    house.events.delete(event.id);
    tellChanged(house, event);
  },

  setEventInterest({ house, user, path, body }) {
    const event = eventFor(house, user, path.eventId);
    if (body(record({ interested: flag })).interested) event.interested.add(user.id);
    else event.interested.delete(user.id);
    tellChanged(house, event);
    return seenBy(house, user, event);
  },

  startEvent({ house, user, path }) {
    const event = eventToChange(house, user, path.eventId);
    if (event.status === 'Scheduled') start(house, event);
    return seenBy(house, user, event);
  },

  /** A repeated event makes place for its next one. */
  endEvent({ house, user, path }) {
    const event = eventToChange(house, user, path.eventId);
    if (event.status === 'Ended') return seenBy(house, user, event);
    event.status = 'Ended';
    const startTime = nextStart(event.startTime, event.frequency);
    if (startTime) {
      const id = randomUUID();
      house.events.set(id, { ...event, id, startTime, status: 'Scheduled', isAnnounced: false });
    }
    tellChanged(house, event);
    return seenBy(house, user, event);
  },
} satisfies Handlers<typeof eventEndpoints>;
