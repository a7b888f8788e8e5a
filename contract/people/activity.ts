import { get } from '../endpoint.ts';
import { optional, TEXTS } from '../model.ts';
import { serverPath, userPath } from '../pathArgs.ts';

export type PlayedGame = { readonly game: string; readonly minutes: number; readonly lastPlayedAt: string };

export type GameActivityRecord = PlayedGame & { readonly userId: string };

/** A title that someone marked as watched. */
export type WatchActivity = {
  readonly id: string;
  readonly userId: string;
  readonly title: string;
  readonly kind: 'movie' | 'tv';
  /** Null if the title was typed in. */
  readonly tmdbId: number | null;
  readonly poster: string | null;
  readonly episodes: readonly { readonly season: number; readonly episode: number }[];
  readonly at: string;
};

export type FriendActivity = {
  readonly games: readonly GameActivityRecord[];
  readonly watched: readonly WatchActivity[];
};

export type HighlightItem = {
  readonly kind: 'room' | 'watch' | 'game';
  readonly userId: string;
  readonly at: string;
  readonly game?: string | null;
  readonly watch?: WatchActivity | null;
};

export type Highlights = {
  readonly items: readonly HighlightItem[];
  /** The users who are in the signed-in user's room now. */
  readonly visitors: readonly string[];
};

/**
 * Who can see the signed-in user's activity: friends if `friends` is true, and the members of the servers in `serverIds`.
 * Nobody can if `enabled` is false.
 */
export type ActivitySharing = {
  readonly enabled: boolean;
  readonly friends: boolean;
  readonly serverIds: readonly string[];
};

const PLAYED = { game: 'text', minutes: 'number', lastPlayedAt: 'time' } as const;
const WATCHED = {
  id: 'id',
  userId: 'text',
  title: 'text',
  tmdbId: optional('number'),
  episodes: optional([{ season: 'number', episode: 'number' }]),
  at: 'time',
} as const;

export const activityEndpoints = {
  userActivity: get('/api/users/{userId}/activity', userPath).answers<readonly PlayedGame[]>([PLAYED]),
  userWatchActivity: get('/api/users/{userId}/watch-activity', userPath).answers<readonly WatchActivity[]>([
    WATCHED,
  ]),
  serverActivity: get('/api/servers/{serverId}/activity', serverPath).answers<readonly GameActivityRecord[]>([
    { ...PLAYED, userId: 'text' },
  ]),
  serverWatchActivity: get('/api/servers/{serverId}/watch-activity', serverPath).answers<
    readonly WatchActivity[]
  >([WATCHED]),
  friendActivity: get('/api/me/friend-activity').answers<FriendActivity>({
    games: [{ ...PLAYED, userId: 'text' }],
    watched: [WATCHED],
  }),
  highlights: get('/api/me/highlights').answers<Highlights>({
    items: [{ kind: 'text', userId: 'text', at: 'time', watch: optional(WATCHED) }],
    visitors: TEXTS,
  }),
};

export type ActivityHubMethods = {
  GetActivitySharing(): ActivitySharing;
  /** Returns the settings that the server saved. */
  SetActivitySharing(sharing: ActivitySharing): ActivitySharing;
};

export type ActivityHubEvents = { ActivitySharingChanged: [sharing: ActivitySharing] };
