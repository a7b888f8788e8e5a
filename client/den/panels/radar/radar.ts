/*
 * Turns raw presence data into the list of friends who are present, and turns that list into the
 * text on the den's screens. Both steps are pure functions: `getRadarPeople` filters and labels
 * friends, and its result later comes back as `people` in the board given to `getRadarBoardText`.
 * Room loading and errors reach only the text, not the list.
 */
import type { ActivityMap, SpotifyActivityMap } from '#contract/people/presence.ts';
import type { PublicUser } from '#contract/people/session.ts';
import type { LiveRoom } from '#core/servers/liveRooms.ts';
import { formatCount } from '#core/text/format.ts';

export type RadarPerson = PublicUser & {
  readonly status: 'Online' | 'Away' | 'Do not disturb';
  /** The friend's current activity. Empty if unknown. */
  readonly activity: string;
};

/**
 * The sets and maps are keyed by user ID. They may mention users who are not friends, since only
 * entries of `friends` reach the result.
 */
type LiveData = {
  readonly friends: readonly PublicUser[];
  readonly online: ReadonlySet<string>;
  readonly away: ReadonlySet<string>;
  readonly dnd: ReadonlySet<string>;
  readonly denUsers: ReadonlySet<string>;
  readonly activities: ActivityMap;
  readonly spotifyActivities: SpotifyActivityMap;
  readonly rooms: readonly Pick<LiveRoom, 'channel' | 'userIds'>[];
};

function getActivity(id: string, { denUsers, activities, spotifyActivities, rooms }: LiveData): string {
  const track = spotifyActivities[id];
  // Takes the first room that lists the user, so someone in two rooms is shown in one.
  const room = rooms.find(({ userIds }) => userIds.includes(id));
  // Parts that don't apply are falsy and get filtered out, so no stray separators remain. A track
  // without an artist gives just `Hum`, and with a room `Hum / In Attic`.
  return [
    denUsers.has(id) && 'In My Room',
    activities[id] && `Playing ${activities[id]}`,
    track && [track.title, track.artist].filter(Boolean).join(' - '),
    room && `In ${room.channel.name}`,
  ]
    .filter(Boolean)
    .join(' / ');
}

/** Returns the friends who are online and what they are doing, in the order of the friends list. */
export function getRadarPeople(liveData: LiveData): readonly RadarPerson[] {
  const { friends, online, away, dnd } = liveData;
  // Being in any one of the sets is enough, so a friend listed only in `away` or `dnd` still
  // counts as present.
  const here = new Set([...online, ...away, ...dnd]);
  return friends
    .filter(({ id }) => here.has(id))
    .map(friend => {
      const { id } = friend;
      // The sets can overlap, so the order of the checks decides: do not disturb beats away, and
      // online is what remains.
      const status = dnd.has(id) ? 'Do not disturb' : away.has(id) ? 'Away' : 'Online';
      return { ...friend, status, activity: getActivity(id, liveData) };
    });
}

type Board = {
  readonly isOwner: boolean;
  readonly connected: boolean;
  readonly people: readonly Pick<RadarPerson, 'displayName' | 'status' | 'activity'>[];
  readonly roomCount: number;
  readonly loading: boolean;
  readonly error: string;
};

/**
 * Limits the lines with names only. The count above them covers everyone.
 */
const MAX_PEOPLE = 3;

function roomsText({ roomCount, loading, error }: Board): string {
  // An error comes before loading, and both hide the count, which would otherwise read as a real
  // number of rooms.
  if (error) return 'rooms unavailable';
  if (loading) return 'loading rooms...';
  return formatCount(roomCount, 'live room');
}

/** Shown to visitors, and to the owner until the live data has loaded. */
export const VISITOR_BOARD_TEXT = 'Your room, your people\nA private dashboard for the room owner';

/** Returns the text for the screens in a den. Visitors see none of the owner's data. */
export function getRadarBoardText(board: Board): string {
  const { isOwner, connected, people } = board;
  if (!isOwner) return VISITOR_BOARD_TEXT;
  if (!connected) return 'Reconnecting...\nLive status is temporarily unavailable';
  return [
    `${people.length} friends online / ${roomsText(board)}`,
    ...people
      .slice(0, MAX_PEOPLE)
      .map(({ displayName, activity, status }) => `${displayName} - ${activity || status}`),
    'Click screen to open your dashboard',
  ].join('\n');
}
