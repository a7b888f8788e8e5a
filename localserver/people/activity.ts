/*
 * Records how long people play games and shows games, watching and room changes to those allowed
 * to see them. Requests about other people go through one filter, `sharesWith`, before any records
 * are collected, so a new handler should start from `getPeopleSharingWith` too. Play time is added
 * up per game from connections, while watch records are read from a list on the database.
 * Highlights merge these sources into one feed.
 */
import type {
  activityEndpoints,
  GameActivityRecord,
  HighlightItem,
  PlayedGame,
  WatchActivity,
} from '#contract/people/activity.ts';
import type { Database } from '../database.ts';
import type { Connection } from '../hub/connections.ts';
import { getServerFor } from '../places/membership.ts';
import type { Handlers } from '../web/handlers.ts';
import type { Account } from './accounts.ts';
import { getAccount } from './directory.ts';

const HIGHLIGHTS = 12;

/**
 * Sharing can be enabled and still reach nobody: with `friends` false and no server ids, this
 * returns false.
 */
export const hasAudience = ({ sharing: { enabled, friends, serverIds } }: Account): boolean =>
  enabled && (friends || serverIds.length > 0);

/** True if the person lets the viewer see what they play and listen to. */
export function sharesWith(database: Database, person: Account, viewerId: string): boolean {
  // Must come before the settings are read, so that people still see their own activity with
  // sharing turned off.
  if (person.id === viewerId) return true;
  const { enabled, friends, serverIds } = person.sharing;
  // A block by the person outweighs both friendship and a shared server.
  if (!enabled || person.blocked.has(viewerId)) return false;
  if (friends && person.friends.has(viewerId)) return true;
  // Both must be members right now. A listed server that no longer exists, or that the person has
  // left, gives no access.
  return serverIds.some(id => {
    const members = database.servers.get(id)?.members;
    return members?.has(viewerId) && members.has(person.id);
  });
}

/** Adds the time since the game started to the person's play time. */
export function savePlayTime(database: Database, { userId, game, gameSince }: Connection) {
  const played = database.accounts.get(userId)?.played;
  if (!game || !played) return;
  // Rounds each session to whole minutes: 100 seconds add 2, and 20 seconds add 0 but still update
  // `lastPlayedAt`. `gameSince` isn't moved, so a second call for the same session would add its
  // time again.
  const minutes = Math.round((Date.now() - gameSince) / 60_000);
  played.set(game, {
    minutes: (played.get(game)?.minutes ?? 0) + minutes,
    lastPlayedAt: new Date().toISOString(),
  });
}

function getPlayedGames({ played }: Account): PlayedGame[] {
  // ISO times in UTC sort correctly as text, so comparing the strings puts the latest game first.
  return [...played]
    .map(([game, record]) => ({ game, ...record }))
    .sort((one, other) => other.lastPlayedAt.localeCompare(one.lastPlayedAt));
}

/** Returns the people who let the viewer see what they do. */
function getPeopleSharingWith(database: Database, viewer: Account, ids: Iterable<string>): Account[] {
  // `getAccount` throws for an unknown id, so one such id makes the whole request fail with a 404.
  return [...ids]
    .map(id => getAccount(database, id))
    .filter(person => sharesWith(database, person, viewer.id));
}

function games(people: readonly Account[]): GameActivityRecord[] {
  return people.flatMap(person => getPlayedGames(person).map(game => ({ userId: person.id, ...game })));
}

/**
 * 30 days, or 2,592,000,000 milliseconds. It limits watch records only, as games have no age
 * limit.
 */
const RECENT_MS = 30 * 24 * 3_600_000;

function watched(database: Database, people: readonly Account[]): WatchActivity[] {
  const ids = new Set(people.map(({ id }) => id));
  const since = new Date(Date.now() - RECENT_MS).toISOString();
  return database.watched.filter(({ userId, at }) => ids.has(userId) && at > since);
}

export const activityHandlers = {
  // The list holds one person or nobody, so someone who doesn't share gives an empty answer
  // instead of an error.
  userActivity: ({ database, user, path }) =>
    getPeopleSharingWith(database, user, [path.userId]).flatMap(getPlayedGames),

  userWatchActivity: ({ database, user, path }) =>
    watched(database, getPeopleSharingWith(database, user, [path.userId])),

  serverActivity({ database, user, path }) {
    return games(
      getPeopleSharingWith(database, user, getServerFor(database, user, path.serverId).members.keys()),
    );
  },

  serverWatchActivity({ database, user, path }) {
    return watched(
      database,
      getPeopleSharingWith(database, user, getServerFor(database, user, path.serverId).members.keys()),
    );
  },

  friendActivity({ database, user }) {
    const friends = getPeopleSharingWith(database, user, user.friends);
    return { games: games(friends), watched: watched(database, friends) };
  },

  highlights({ database, user }) {
    const friends = getPeopleSharingWith(database, user, user.friends);
    const visitors = database.lounge.getPeople(user.id).map(({ userId }) => userId);
    // A friend who has never redecorated has no time to sort by, and is skipped here.
    const items: HighlightItem[] = [
      ...friends.flatMap(({ id: userId, redecoratedAt: at }) =>
        at ? [{ kind: 'room' as const, userId, at }] : [],
      ),
      ...games(friends).map(({ userId, game, lastPlayedAt: at }) => ({
        kind: 'game' as const,
        userId,
        at,
        game,
      })),
      ...watched(database, friends).map(watch => ({
        kind: 'watch' as const,
        userId: watch.userId,
        at: watch.at,
        watch,
      })),
    ];
    // Sorting has to come before cutting. With 5 rooms, 10 games and 4 watch records, the 12
    // latest of all 19 remain, whatever their kind. A visitor who is listed twice appears once.
    return {
      items: items.sort((one, other) => other.at.localeCompare(one.at)).slice(0, HIGHLIGHTS),
      visitors: [...new Set(visitors)].filter(id => id !== user.id),
    };
  },
} satisfies Handlers<typeof activityEndpoints>;
