/*
 * Computes the activity statistics for admins over 7, 30 or 90 days. `countMessages` tallies
 * messages by day, person, chat and hour, and the handler joins these tallies with uploads,
 * accounts and servers into totals, a daily series and rankings. The tallies by day, person and
 * chat keep channel and direct messages apart, while the hours add up both. Bursts come from a
 * pass of their own over the last 7 days, whichever period was chosen.
 */
import type { adminEndpoints } from '#contract/installation/admin.ts';
import { Refusal } from '../../checks.ts';
import type { Database } from '../../database.ts';
import type { Handlers } from '../../web/handlers.ts';
import { createMinuteCounts } from '../record/bursts.ts';
import { countPerDay, DAY_MS, getFirstDayStart, getMessagesSince, getUtcDay } from '../record/days.ts';
import { getAdmittedAccounts, toAdminPerson } from './people.ts';

/**
 * Both the threshold for `bursts` and the number reported as `burstPerMinute`, so the two agree.
 */
const BURST = 10;
const MAX_RANKED = 8;

type Counts = { messages: number; directMessages: number };
const newCounts = (): Counts => ({ messages: 0, directMessages: 0 });

function count(counts: Map<string, Counts>, key: string, isDirect: boolean) {
  // The entry is stored before it is raised; as the map holds the same object, the change shows
  // there.
  const found = counts.get(key) ?? newCounts();
  counts.set(key, found);
  found[isDirect ? 'directMessages' : 'messages'] += 1;
}

/** Counts all messages of the last `days` days in a single pass. */
function countMessages(database: Database, days: number) {
  const byDay = new Map<string, Counts>();
  const byPerson = new Map<string, Counts>();
  const byChat = new Map<string, Counts>();
  const peopleByDay = new Map<string, Set<string>>();
  const hours = Array.from({ length: 24 }, () => 0);
  for (const { message, isDirect } of getMessagesSince(database, getFirstDayStart(days))) {
    const { createdAt, authorId, chatId } = message;
    const day = getUtcDay(createdAt);
    count(byDay, day, isDirect);
    count(byPerson, authorId, isDirect);
    count(byChat, chatId, isDirect);
    // `add` returns the set, so a new one is stored along with its first author. Someone who
    // writes 20 messages in a day still counts as one active user.
    peopleByDay.set(day, (peopleByDay.get(day) ?? new Set()).add(authorId));
    // Takes the two hour digits out of the ISO text: `T09:30` gives `09`, so slot 9 goes up by
    // one. The hours are UTC, like the days.
    const hour = Number(createdAt.slice(11, 13));
    hours[hour] = (hours[hour] ?? 0) + 1;
  }
  return { byDay, byPerson, byChat, peopleByDay, hours };
}

function findBursts(database: Database) {
  const minutes = createMinuteCounts();
  for (const { message } of getMessagesSince(database, Date.now() - 7 * DAY_MS)) {
    minutes.add(message.authorId, message.createdAt);
  }
  // Bursts of accounts that no longer exist are dropped, since there is no person to show.
  return minutes.bursts(BURST).flatMap(({ userId, ...burst }) => {
    const account = database.accounts.get(userId);
    return account ? { user: toAdminPerson(account), ...burst } : [];
  });
}

const sum = ({ messages, directMessages }: Counts) => messages + directMessages;
/**
 * Ranks by channel messages alone and leaves out entries with none. `filter` makes a new array, so
 * the sort doesn't reorder the caller's.
 */
const busiest = <Entry extends { readonly messages: number }>(entries: readonly Entry[]) =>
  entries
    .filter(({ messages }) => messages > 0)
    .sort((one, other) => other.messages - one.messages)
    .slice(0, MAX_RANKED);

export const activityHandlers = {
  adminActivity({ database, query }) {
    // A missing or malformed value becomes NaN, which is not in the list and is refused as well.
    const days = Number(query.days);
    if (![7, 30, 90].includes(days)) throw new Refusal(400, 'Choose 7, 30 or 90 days.');
    const { byDay, byPerson, byChat, peopleByDay, hours } = countMessages(database, days);
    // The same start as in `countMessages`, so that uploads, joins and servers cover the same days
    // as the messages.
    const since = new Date(getFirstDayStart(days)).toISOString();
    const uploads = [...database.installation.uploads.values()].filter(({ createdAt }) => createdAt >= since);
    const times = (records: readonly { readonly createdAt: string }[]) =>
      records.map(({ createdAt }) => createdAt).filter(at => at >= since);
    // Bots are left out of the joined accounts, though their messages do count in the tallies.
    const joined = times(getAdmittedAccounts(database).filter(({ profile }) => !profile.isBot));
    const servers = [...database.servers.values()];
    const newServers = times(servers);
    // The daily series below takes its dates from `countPerDay` and looks them up in the other
    // maps, so their keys must have the same form. Days missing there show zeros.
    const uploadsByDay = countPerDay(days, times(uploads));
    const joinedByDay = countPerDay(days, joined);
    // Chats that are not a channel of a current server don't appear here, but their messages
    // remain in the totals, which are summed by day.
    const channels = servers.flatMap(server =>
      [...server.channels.values()].map(({ id, name }) => ({
        id,
        name,
        server: server.info.name,
        serverId: server.info.id,
        messages: byChat.get(id)?.messages ?? 0,
      })),
    );
    const talk = [...byDay.values()];
    return {
      totals: {
        messages: talk.reduce((all, { messages }) => all + messages, 0),
        directMessages: talk.reduce((all, { directMessages }) => all + directMessages, 0),
        activeUsers: byPerson.size,
        uploads: uploads.length,
        uploadBytes: uploads.reduce((all, { size }) => all + size, 0),
        joined: joined.length,
        newServers: newServers.length,
      },
      days: [...countPerDay(days, newServers)].map(([date, made]) => ({
        date,
        ...(byDay.get(date) ?? newCounts()),
        activeUsers: peopleByDay.get(date)?.size ?? 0,
        uploads: uploadsByDay.get(date) ?? 0,
        joined: joinedByDay.get(date) ?? 0,
        newServers: made,
      })),
      hours,
      topServers: busiest(
        servers.map(({ info, members }) => ({
          id: info.id,
          name: info.name,
          iconUrl: info.iconUrl,
          members: members.size,
          messages: channels
            .filter(({ serverId }) => serverId === info.id)
            .reduce((all, { messages }) => all + messages, 0),
        })),
      ),
      topChannels: busiest(channels).map(({ serverId, ...channel }) => channel),
      burstPerMinute: BURST,
      bursts: findBursts(database),
      topSenders: [...byPerson]
        .sort(([, one], [, other]) => sum(other) - sum(one))
        .slice(0, MAX_RANKED)
        .flatMap(([id, counts]) => {
          // The cut to 8 comes before this lookup, so if one of the top senders has no account any
          // more, 7 are listed.
          const account = database.accounts.get(id);
          return account ? { user: toAdminPerson(account), bot: account.profile.isBot, ...counts } : [];
        }),
    };
  },
} satisfies Partial<Handlers<typeof adminEndpoints>>;
