/*
 * Stores the events of servers and moves them from 'Scheduled' to 'Active' to 'Ended', either on
 * request or when `startDueEvents` is called with the current time. Events live in
 * `database.events`, and ended ones stay there but are left out of a server's list. When a
 * repeated event ends, a copy with a new id takes its next date. The handlers check access first,
 * then change the stored event, and then tell the members. Dates are counted from `firstStart`,
 * which has to survive from copy to copy.
 */
import { randomUUID } from 'node:crypto';
import type {
  EventFrequency,
  eventEndpoints,
  ServerEvent,
  ServerEventInput,
} from '#contract/places/events.ts';
import { type Check, filled, flag, moment, oneOf, orNull, record, text } from '#rules/checks.ts';
import { existingId, ownUpload, Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import type { Account } from '../people/accounts.ts';
import { getAccount, toPublicUser } from '../people/directory.ts';
import type { Handlers } from '../web/handlers.ts';
import { getServerFor, getServerToChange, isAllowed } from './membership.ts';
import type { StoredEvent, StoredServer } from './stored.ts';

/**
 * Used both for the early alert and for ending a repeated event that is still running. Because the
 * two limits are equal, the copy made by `end` is already close enough to be announced.
 */
const SOON_MS = 15 * 60_000;

/**
 * Built for one server, so that only ids from its own channels pass. An event can't point to a
 * channel of another server.
 */
const createEventCheck = ({ channels }: StoredServer): Check<ServerEventInput> =>
  record({
    name: filled(100, 'Give the event a name.'),
    description: orNull(text(1000)),
    locationType: oneOf('Voice', 'External'),
    channelId: existingId(channels, 'That channel does not exist.'),
    externalLocation: orNull(text(256)),
    startTime: moment,
    frequency: oneOf('DoesNotRepeat', 'Weekly', 'Biweekly', 'Monthly'),
    coverImageUrl: orNull(ownUpload),
  });

/**
 * Null if the event has no channel or the channel is gone. `alert` then falls back to the external
 * location.
 */
const channelName = ({ servers }: Database, { serverId, channelId }: StoredEvent) =>
  servers.get(serverId)?.channels.get(channelId ?? '')?.name ?? null;

function toServerEvent(database: Database, { id }: Account, event: StoredEvent): ServerEvent {
  // These three fields are taken out of the stored event. The creator and the interested people go
  // back in as public profiles, while `isAnnounced` stays internal.
  const { creatorId, interested, isAnnounced, ...given } = event;
  return {
    ...given,
    channelName: channelName(database, event),
    creator: toPublicUser(getAccount(database, creatorId)),
    interestedCount: interested.size,
    isInterested: interested.has(id),
    interested: [...interested].map(userId => toPublicUser(getAccount(database, userId))),
  };
}

/**
 * The message carries just the server's id, so the same one suits every member, although
 * `isInterested` differs from person to person.
 */
function sendChanged({ hub, servers }: Database, { serverId }: StoredEvent) {
  hub.sendToPeople(servers.get(serverId)?.members.keys() ?? [], 'EventsChanged', { serverId });
}

/**
 * Notifies the server's members, except those who have blocked the event's creator. Clients can't leave out the alert
 * themselves, because it doesn't contain the creator.
 */
function alert(database: Database, event: StoredEvent, kind: string) {
  const { serverId, name, externalLocation, creatorId } = event;
  const locationName = channelName(database, event) ?? externalLocation ?? '';
  const members = [...(database.servers.get(serverId)?.members.keys() ?? [])].filter(
    userId => !database.accounts.get(userId)?.blocked.has(creatorId),
  );
  database.hub.sendToPeople(members, 'EventAlert', { serverId, kind, name, locationName });
}

function start(database: Database, event: StoredEvent) {
  event.status = 'Active';
  sendChanged(database, event);
  alert(database, event, 'started');
}

/** Ends an event. A repeated event is scheduled again for its next date. */
function end(database: Database, event: StoredEvent, now = Date.now()) {
  event.status = 'Ended';
  // The status is already 'Ended' here, so the copy below has to set it back to 'Scheduled'. It
  // also clears `isAnnounced`, or the next date would get no early alert. The interested people
  // are carried over.
  const startTime = nextStart(event, now);
  if (startTime) {
    const id = randomUUID();
    database.events.set(id, { ...event, id, startTime, status: 'Scheduled', isAnnounced: false });
  }
  sendChanged(database, event);
}

/**
 * Starts events that are due, and announces them shortly before. Ends a repeated event that is still running
 * shortly before its next date.
 */
export function startDueEvents(database: Database, now: number) {
  // A Map's iteration also visits entries added during the loop. A copy that `end` adds is
  // therefore handled in this same pass: a weekly event from 2 March, 20:00, ends on 9 March at
  // 19:45, and its copy for 20:00 is announced right away.
  for (const event of database.events.values()) {
    if (event.status === 'Active') {
      // With 0 as the time, this is the date directly after the current one, even if that has
      // passed by now. With `now`, a late pass would skip to a later date and leave the event
      // running.
      const next = nextStart(event, 0);
      if (next && Date.parse(next) - now <= SOON_MS) end(database, event, now);
    }
    // Also skips an event that was ended just above.
    if (event.status !== 'Scheduled') continue;
    const startsIn = Date.parse(event.startTime) - now;
    if (startsIn <= 0) {
      start(database, event);
    } else if (startsIn <= SOON_MS && !event.isAnnounced) {
      // Set so that later passes don't repeat the alert.
      event.isAnnounced = true;
      alert(database, event, 'startingSoon');
    }
  }
}

const REPEATS_AFTER_DAYS: Readonly<Record<Exclude<EventFrequency, 'DoesNotRepeat'>, number>> = {
  Weekly: 7,
  Biweekly: 14,
  // The longest month. `nextStart` only uses it for a first estimate.
  Monthly: 31,
};

/**
 * A day of exactly 24 hours, which is not true of local days when the clocks change. It only
 * serves the estimate in `nextStart`; the dates themselves are set with `setDate`.
 */
const DAY_MS = 24 * 3_600_000;

/** Returns the same day and time some months later, or the last day of the month if it is too short. */
function monthsLater(start: Date, months: number): Date {
  const later = new Date(start);
  // Moves to day 1 together with the month. Otherwise 31 January plus one month would be 31
  // February, which JavaScript turns into a date in March.
  later.setMonth(later.getMonth() + months, 1);
  // Day 0 of the following month is the last day of this one, so 31 January becomes 28 February in
  // 2026.
  const lastDay = new Date(later.getFullYear(), later.getMonth() + 1, 0).getDate();
  later.setDate(Math.min(start.getDate(), lastDay));
  return later;
}

/** Returns the next date of a repeated event: the first one after `now` and after its current date. */
export function nextStart(
  { firstStart, startTime, frequency }: Pick<StoredEvent, 'firstStart' | 'startTime' | 'frequency'>,
  now = Date.now(),
): string | undefined {
  if (frequency === 'DoesNotRepeat') return undefined;
  const first = new Date(firstStart);
  const days = REPEATS_AFTER_DAYS[frequency];
  // An event can end before it was due. One planned for 9 March and ended on 3 March continues on
  // 16 March, not on the 9th again.
  const after = Math.max(now, Date.parse(startTime));
  // Counts from the first date and not from the previous one. A monthly event from 31 January
  // moves to 28 February, but then returns to 31 March.
  const startAt = (times: number) => {
    if (frequency === 'Monthly') return monthsLater(first, times);
    const start = new Date(first);
    start.setDate(start.getDate() + times * days);
    return start;
  };
  // The estimate may be too low, and the loop corrects it. For a biweekly event from 2 March that
  // ends on 29 March, 27 days give 1, which is 16 March. That isn't later, so 2 gives 30 March.
  let times = Math.floor((after - first.getTime()) / (days * DAY_MS));
  while (startAt(times).getTime() <= after) times += 1;
  return startAt(times).toISOString();
}

/**
 * Only stores the event. Checking the input and telling the members is up to the caller, as in
 * `createEvent`.
 */
export function addEvent(
  database: Database,
  server: StoredServer,
  creatorId: string,
  input: ServerEventInput,
): StoredEvent {
  const event: StoredEvent = {
    ...input,
    firstStart: input.startTime,
    id: randomUUID(),
    serverId: server.info.id,
    createdAt: new Date().toISOString(),
    status: 'Scheduled',
    creatorId,
    interested: new Set([creatorId]),
    isAnnounced: false,
  };
  database.events.set(event.id, event);
  return event;
}

/** Call this when someone has left a server. They no longer count as interested in its events. */
export function removeInterest(database: Database, server: StoredServer, userId: string) {
  const { id: serverId } = server.info;
  // `delete` returns true only if the person was in the set, so events they had no interest in
  // cause no message.
  for (const event of database.events.values())
    if (event.serverId === serverId && event.interested.delete(userId)) sendChanged(database, event);
}

function getEventFor(database: Database, user: Account, eventId: string): StoredEvent {
  const event = database.events.get(eventId);
  if (!event) throw new Refusal(404, 'That event was cancelled.');
  // Called for its refusal: people who aren't members of the event's server can't reach the event
  // by its id.
  getServerFor(database, user, event.serverId);
  return event;
}

/** Returns the event if the person created it or manages the server's events. */
function getEventToChange(database: Database, user: Account, eventId: string): StoredEvent {
  const event = getEventFor(database, user, eventId);
  const server = getServerFor(database, user, event.serverId);
  if (event.creatorId !== user.id && !isAllowed(server, user.id, 'ManageEvents')) {
    throw new Refusal(403, "You don't have permission to change this event.");
  }
  return event;
}

export const eventHandlers = {
  serverEvents({ database, user, path }) {
    getServerFor(database, user, path.serverId);
    return [...database.events.values()]
      .filter(
        ({ serverId, status }) =>
          serverId === path.serverId && (status === 'Scheduled' || status === 'Active'),
      )
      .sort((one, other) => one.startTime.localeCompare(other.startTime))
      .map(event => toServerEvent(database, user, event));
  },

  createEvent({ database, user, path, body }) {
    const server = getServerToChange(database, user, path.serverId, 'CreateEvents');
    const input = body(createEventCheck(server));
    const event = addEvent(database, server, user.id, input);
    sendChanged(database, event);
    alert(database, event, 'created');
    return toServerEvent(database, user, event);
  },

  getEvent: ({ database, user, path }) =>
    toServerEvent(database, user, getEventFor(database, user, path.eventId)),

  updateEvent({ database, user, path, body }) {
    const before = getEventToChange(database, user, path.eventId);
    const input = body(createEventCheck(getServerFor(database, user, before.serverId)));
    // A new start time begins a new series and allows another early alert. Other changes keep
    // both: if a monthly event from 31 January is renamed while it stands at 28 February, it still
    // continues on 31 March.
    const isMoved = input.startTime !== before.startTime;
    const firstStart = isMoved ? input.startTime : before.firstStart;
    const event = { ...before, ...input, firstStart, isAnnounced: before.isAnnounced && !isMoved };
    // Replaces the stored object under the same id, so references to the old one no longer show
    // later changes.
    database.events.set(event.id, event);
    sendChanged(database, event);
    return toServerEvent(database, user, event);
  },

  deleteEvent({ database, user, path }) {
    const event = getEventToChange(database, user, path.eventId);
    // Unlike `end`, this schedules no copy, so a repeated event stops altogether.
    database.events.delete(event.id);
    sendChanged(database, event);
  },

  setEventInterest({ database, user, path, body }) {
    const event = getEventFor(database, user, path.eventId);
    if (body(record({ interested: flag })).interested) event.interested.add(user.id);
    else event.interested.delete(user.id);
    sendChanged(database, event);
    return toServerEvent(database, user, event);
  },

  startEvent({ database, user, path }) {
    const event = getEventToChange(database, user, path.eventId);
    // Starting early leaves `startTime` as planned, so the following dates don't shift.
    if (event.status === 'Scheduled') start(database, event);
    return toServerEvent(database, user, event);
  },

  endEvent({ database, user, path }) {
    const event = getEventToChange(database, user, path.eventId);
    // Without this check, a repeated request would schedule a second copy of the next date. A
    // scheduled event can be ended too, which skips that date.
    if (event.status !== 'Ended') end(database, event);
    return toServerEvent(database, user, event);
  },
} satisfies Handlers<typeof eventEndpoints>;
