/*
 * Merges game records, current activities and watched titles into one feed, sorted by time. The
 * inner `dated` pairs each entry with a sort time and drops anyone who isn't a member or is
 * excluded; the sort times are removed at the end. The caller passes in `now`, so the labels don't
 * depend on a clock read here.
 */
import type { GameActivityRecord, WatchActivity } from '#contract/people/activity.ts';
import type { ActivityMap } from '#contract/people/presence.ts';
import type { PublicUser } from '#contract/people/session.ts';
import { watchActivityText } from '#core/people/activity/watchActivityText.ts';
import { minutesAgo } from '#core/text/format.ts';
import { isActivityName } from '#rules/activityNames.ts';

/** Something that a person is playing, has played or has watched. */
export type ActivityFeedEntry = {
  readonly member: PublicUser;
  /** Name of the game, or a description of what was watched. */
  readonly game: string;
  readonly playing: boolean;
  readonly minutes: number;
  readonly timeLabel: string;
  readonly watch?: WatchActivity;
};

type FeedSources = {
  readonly members: readonly PublicUser[];
  readonly games: readonly GameActivityRecord[];
  readonly watched: readonly WatchActivity[];
  /** Games that are being played now, by user id. */
  readonly activities: ActivityMap;
  /** Ids of users to leave out, such as bots. */
  readonly excluded: ReadonlySet<string>;
  readonly now: number;
};

/** Returns what people are playing now, then what they have played and watched, the newest first. */
export function mergeActivityFeed(sources: FeedSources): readonly ActivityFeedEntry[] {
  const { games, watched, activities, excluded, now } = sources;
  const members = new Map(
    sources.members.flatMap(member => (excluded.has(member.id) ? [] : [[member.id, member]])),
  );
  type Dated = { readonly at: number; readonly entry: ActivityFeedEntry };
  // A null `at` means that it is happening now. It becomes the largest safe integer, which sorts
  // before any real date. The result is an array so that `flatMap` can drop an unknown member by
  // spreading an empty one.
  const dated = (userId: string, at: string | null, entry: Omit<ActivityFeedEntry, 'member'>): Dated[] => {
    const member = members.get(userId);
    return member
      ? [{ at: at === null ? Number.MAX_SAFE_INTEGER : Date.parse(at), entry: { member, ...entry } }]
      : [];
  };

  const played = games.filter(({ game }) => isActivityName(game));
  // Current games without a record. Those with a record for the same user are left out, because
  // the entry made from `played` already shows them as playing and would otherwise appear twice.
  const live = Object.entries(activities).filter(
    ([userId, game]) =>
      isActivityName(game) && !played.some(record => record.userId === userId && record.game === game),
  );
  // Sorting is stable, so among the games being played now, those with a record stay ahead of
  // those without.
  return [
    ...played.flatMap(({ userId, game, minutes, lastPlayedAt }) => {
      const playing = activities[userId] === game;
      const when = playing ? 'Playing now' : relativeTime(lastPlayedAt, now);
      const timeLabel = minutes > 0 ? `${when} · ${playtime(minutes)} played` : when;
      return dated(userId, playing ? null : lastPlayedAt, { game, playing, minutes, timeLabel });
    }),
    ...live.flatMap(([userId, game]) =>
      dated(userId, null, { game, playing: true, minutes: 0, timeLabel: 'Playing now' }),
    ),
    ...watched.flatMap(watch =>
      dated(watch.userId, watch.at, {
        game: watchActivityText(watch),
        playing: false,
        minutes: 0,
        timeLabel: relativeTime(watch.at, now),
        watch,
      }),
    ),
  ]
    .sort((one, other) => other.at - one.at)
    .map(({ entry }) => entry);
}

/**
 * A time slightly ahead of `now` gives negative minutes and also reads 'just now'.
 */
function relativeTime(time: string, now: number): string {
  const minutes = (now - Date.parse(time)) / 60_000;
  return minutes < 1 ? 'just now' : minutesAgo(minutes);
}

/**
 * Hours are rounded to the nearest whole one: 59 gives '59m', 89 gives '1h' and 90 gives '2h'.
 */
const playtime = (minutes: number) => (minutes < 60 ? `${minutes}m` : `${Math.round(minutes / 60)}h`);
