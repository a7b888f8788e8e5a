/*
 * Takes a snapshot of what people are doing right now: who is online, in voice, in calls and in
 * rooms, and how many messages the last hour brought. Everything is derived on request from
 * connections, calls and messages, and nothing is changed or logged. Presence lookups give user
 * ids, which are turned into people only for display.
 */
import type { adminEndpoints } from '#contract/installation/admin.ts';
import type { AdminLiveChannel } from '#contract/installation/adminRecords.ts';
import type { Database } from '../../database.ts';
import { findPeopleWith, getPeopleInOwnDen, getPeopleInRoom } from '../../people/presence.ts';
import type { Handlers } from '../../web/handlers.ts';
import { getMessagesSince } from '../record/days.ts';
import { toAdminPerson } from './people.ts';

const MINUTE_MS = 60_000;
const MAX_LISTED = 60;

/**
 * Ids without an account are skipped, so the result can be shorter than `ids`.
 */
function getPeople({ accounts }: Database, ids: readonly string[]) {
  return ids.flatMap(id => {
    const account = accounts.get(id);
    return account ? toAdminPerson(account) : [];
  });
}

/** Returns all channels where `findPeople` finds someone. */
function findLiveChannels(
  database: Database,
  findPeople: (channelId: string) => readonly string[],
): AdminLiveChannel[] {
  // Only channels of servers are visited, so voice in dens is counted separately. Empty channels
  // are left out.
  return [...database.servers.values()].flatMap(({ info, channels }) =>
    [...channels.values()].flatMap(({ id: channelId, name: channel }) => {
      const ids = findPeople(channelId);
      return ids.length > 0
        ? { channelId, channel, server: info.name, people: getPeople(database, ids) }
        : [];
    }),
  );
}

/**
 * Sorts messages into 60 buckets that follow the minutes of the clock, the last one being the
 * current, unfinished minute. At 12:30:20 the first bucket is 11:31, and a message from 12:29:50
 * lands in bucket 58.
 */
function countMessagesByMinute(database: Database) {
  const minutes = Array.from({ length: 60 }, () => 0);
  const first = Math.floor(Date.now() / MINUTE_MS) - 59;
  let direct = 0;
  for (const { message, isDirect } of getMessagesSince(database, first * MINUTE_MS)) {
    // The cap keeps a message stamped after the current minute in the last bucket; otherwise it
    // would lengthen the array.
    const minute = Math.min(59, Math.floor(Date.parse(message.createdAt) / MINUTE_MS) - first);
    minutes[minute] = (minutes[minute] ?? 0) + 1;
    // Direct messages are also in `minutes`, so the caller subtracts them from `all` to get the
    // rest.
    if (isDirect) direct += 1;
  }
  return { minutes, direct, all: minutes.reduce((sum, count) => sum + count, 0) };
}

export const liveHandlers = {
  adminLive({ database }) {
    const online = findPeopleWith(database, () => true);
    // The id of a den's voice room is the id of its owner.
    const inDenVoice = [...database.hub.connections].filter(({ voiceChannelId }) =>
      database.accounts.has(voiceChannelId ?? ''),
    );
    const calls = [...database.calls.values()];
    // A call that has no `answeredAt` is still ringing, so the ringing number is what remains
    // after the answered ones.
    const running = calls.filter(({ answeredAt }) => answeredAt);
    const talk = countMessagesByMinute(database);
    // Sets count each den and person once: two people in one den give 1 room and 2 people, even if
    // one of them has two connections there. `online.count` uses the full list, while `people`
    // stops at `MAX_LISTED`.
    return {
      at: new Date().toISOString(),
      online: { count: online.length, people: getPeople(database, online.slice(0, MAX_LISTED)) },
      voice: findLiveChannels(database, id => findPeopleWith(database, one => one.voiceChannelId === id)).map(
        channel => ({
          ...channel,
          sharing: findPeopleWith(
            database,
            one => one.voiceChannelId === channel.channelId && one.sharesScreen,
          ).length,
        }),
      ),
      privateVoice: {
        rooms: new Set(inDenVoice.map(({ voiceChannelId }) => voiceChannelId)).size,
        people: new Set(inDenVoice.map(({ userId }) => userId)).size,
      },
      calls: {
        active: running.length,
        video: running.filter(({ video }) => video).length,
        ringing: calls.length - running.length,
      },
      rooms: findLiveChannels(database, id => getPeopleInRoom(database, id)),
      inMyRooms: getPeopleInOwnDen(database).length,
      messagesLastHour: talk.all - talk.direct,
      directMessagesLastHour: talk.direct,
      minutes: talk.minutes,
    };
  },
} satisfies Partial<Handlers<typeof adminEndpoints>>;
