/*
 * Adds the demo events to their servers. Start times are counted from the moment the module loads,
 * so the planned events lie ahead whatever the date, while the live one began 40 minutes earlier.
 * `fillEvents` creates each event with `addEvent`, then adds who is interested and stores a copy
 * with its own creation time and status. Servers, accounts and voice channels are found by name,
 * so they have to exist first.
 */
import type { EventFrequency } from '#contract/places/events.ts';
import type { Database } from '../database.ts';
import { getAccountByName } from '../people/directory.ts';
import { addEvent } from '../places/events.ts';
import { getServerByName } from './servers.ts';

const DAY_MS = 24 * 3_600_000;

/** Returns the date this many days from today, at this time. */
function inDays(days: number, hours: number, minutes = 0): Date {
  const date = new Date();
  // Days past the end of a month roll over: January 28 plus 11 is February 8. Counting in calendar
  // days also keeps the local hour when the clocks change, which adding milliseconds wouldn't.
  date.setDate(date.getDate() + days);
  date.setHours(hours, minutes, 0, 0);
  return date;
}

/** Returns the next date with this day of the week, not counting today. */
const nextWeekday = (day: number, hours: number, minutes = 0) =>
  inDays(((day - new Date().getDay() + 6) % 7) + 1, hours, minutes);

/**
 * Numbered as in `getDay`, where Sunday is 0. On a Wednesday, `nextWeekday` gives (6 - 3 + 6) % 7
 * + 1 = 3 days for Saturday; on a Saturday it gives 7, never 0.
 */
const SATURDAY = 6;
const SUNDAY = 0;

const EVENTS: readonly {
  readonly server: string;
  readonly name: string;
  readonly text: string;
  readonly by: string;
  /** Name of a voice channel, if the event is held in one. `place` contains any other location. */
  readonly channel?: string;
  readonly place?: string;
  readonly start: Date;
  readonly frequency?: EventFrequency;
  /**
   * The middle of a file name: `film` stands for `event-film.webp`.
   */
  readonly cover?: string;
  /**
   * User names with exactly one space between them, since the text is split at each space.
   */
  readonly interested?: string;
  /**
   * Without it, the event counts as created now.
   */
  readonly plannedDaysAgo?: number;
  /**
   * Set by hand and not worked out from `start`, so the two have to agree.
   */
  readonly isLive?: boolean;
}[] = [
  {
    server: 'The Back Porch',
    name: 'Film night at Maya’s den',
    text: 'Soup at seven, film at half past eight. Bring a blanket and one opinion.',
    by: 'maya',
    place: 'Maya’s den',
    start: nextWeekday(SATURDAY, 20, 30),
    cover: 'film',
    interested: 'sam kofi ines theo noor jonas',
    plannedDaysAgo: 3,
  },
  {
    server: 'The Back Porch',
    name: 'Four boats, one harbor',
    text: 'Paper Harbor together. Theo steers, the rest of us apologise.',
    by: 'theo',
    channel: 'Game table',
    start: inDays(11, 21),
    frequency: 'Biweekly',
    cover: 'harbor',
    interested: 'ines kofi ada',
    plannedDaysAgo: 6,
  },
  {
    server: 'The Back Porch',
    name: 'Stargazing from the porch',
    text: 'Twelve grapes, eleven people, one ladder for the view.\n\nThe ladder is Theo’s. Ask him nicely.',
    by: 'sam',
    place: 'The actual porch',
    start: inDays(15, 23),
    frequency: 'Monthly',
    cover: 'year',
    interested: 'maya theo noor jonas priya',
  },
  {
    server: 'Sunday League',
    name: 'The usual match',
    text: 'Same field. Both boots.',
    by: 'sam',
    place: 'The field behind the bakery',
    start: nextWeekday(SUNDAY, 10),
    frequency: 'Weekly',
    plannedDaysAgo: 40,
  },
  {
    server: 'Night Owls',
    name: 'Soup, both kinds',
    text: 'Bring a bowl and an opinion. The opinion is optional, the bowl is not.',
    by: 'kofi',
    channel: 'After Hours',
    start: new Date(Date.now() - 40 * 60_000),
    cover: 'soup',
    interested: 'noor luca sam',
    plannedDaysAgo: 2,
    isLive: true,
  },
];

export function fillEvents(database: Database, pictureUrl: (file: string) => string) {
  for (const given of EVENTS) {
    // `by` and `channel` are names here and are replaced by ids below. The channel is searched for
    // in this server only, and its name must match exactly.
    const { server: serverName, name, by, channel, place = null, frequency = 'DoesNotRepeat' } = given;
    const server = getServerByName(database, serverName);
    const event = addEvent(database, server, getAccountByName(database, by).id, {
      name,
      description: given.text,
      locationType: channel ? 'Voice' : 'External',
      channelId: [...server.channels.values()].find(one => one.name === channel)?.id ?? null,
      externalLocation: place,
      startTime: given.start.toISOString(),
      frequency,
      coverImageUrl: given.cover ? pictureUrl(`event-${given.cover}.webp`) : null,
    });
    // The copy stored below shares this set, so these people are in it too.
    for (const userName of given.interested?.split(' ') ?? [])
      event.interested.add(getAccountByName(database, userName).id);
    const createdAt = new Date(Date.now() - (given.plannedDaysAgo ?? 0) * DAY_MS).toISOString();
    const status = given.isLive ? 'Active' : 'Scheduled';
    // Replaces the event under its id, because the creation time and status aren't among the
    // details given to `addEvent`. Later changes have to go to this copy, not to `event`.
    database.events.set(event.id, { ...event, createdAt, status });
  }
}
