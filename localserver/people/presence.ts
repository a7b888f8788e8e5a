import type { ActivityHubMethods } from '#contract/people/activity.ts';
import type { PresenceHubMethods, SpotifyActivity } from '#contract/people/presence.ts';
import { type Check, flag, list, oneOf, optional, orNull, record, text } from '../checks.ts';
import type { House } from '../house.ts';
import type { Connection } from '../hub/connections.ts';
import { type HubMethods, hubMethod } from '../hub/methods.ts';
import { channelIdsSeenBy } from '../places/membership.ts';
import { notePlayed, sharesWith } from './activity.ts';

/** The ids of the people for whom this holds on at least one of their connections. */
export function peopleWith({ hub }: House, holds: (connection: Connection) => boolean): string[] {
  return [...new Set([...hub.connections].filter(holds).map(({ userId }) => userId))];
}

/** The lists of who is here, for one connection or for everybody's. */
export function tellWhoIsHere(house: House, to: Iterable<Connection> = house.hub.connections) {
  const online = peopleWith(house, () => true);
  const present = new Set(peopleWith(house, ({ isAway }) => !isAway));
  const atDesk = new Set(peopleWith(house, ({ onPhone }) => !onPhone));
  const withStatus = (status: string) =>
    online.filter(id => house.accounts.get(id)?.profile.status === status);
  const away = new Set([...online.filter(id => !present.has(id)), ...withStatus('idle')]);
  for (const { tell } of to) {
    tell('PresenceChanged', online);
    tell('AwayChanged', [...away]);
    tell('DndChanged', withStatus('dnd'));
    tell(
      'PhoneChanged',
      online.filter(id => !atDesk.has(id)),
    );
  }
}

/** What people play and hear, as far as each connection's person may know it. */
export function tellActivities(house: House, to: Iterable<Connection> = house.hub.connections) {
  for (const { userId: viewerId, tell } of to) {
    const games: Record<string, string> = {};
    const tracks: Record<string, SpotifyActivity> = {};
    for (const { userId, game, track } of house.hub.connections) {
      const person = house.accounts.get(userId);
      if (!person || !sharesWith(house, person, viewerId)) continue;
      if (game) games[userId] = game;
      if (track) tracks[userId] = track;
    }
    tell('ActivityChanged', games);
    tell('SpotifyActivityChanged', tracks);
  }
}

function tellDens(house: House, { tell }: Connection) {
  tell(
    'DenPresenceState',
    peopleWith(house, ({ inOwnDen }) => inOwnDen),
  );
}

/** Channel id → the people there for whom this holds, without empty channels. */
function peopleByChannel(house: House, viewerId: string, holds: (connection: Connection) => boolean) {
  return [...house.servers.values()]
    .flatMap(server => channelIdsSeenBy(server, viewerId))
    .map(channelId => ({
      channelId,
      userIds: peopleWith(house, one => one.voiceChannelId === channelId && holds(one)),
    }))
    .filter(({ userIds }) => userIds.length > 0);
}

/** What the people who are here do. */
export function tellWhatHappens(house: House, connection: Connection) {
  const { userId, tell } = connection;
  tellActivities(house, [connection]);
  tellDens(house, connection);
  tell(
    'VoicePresenceState',
    peopleByChannel(house, userId, () => true),
  );
  tell(
    'ScreenShareState',
    peopleByChannel(house, userId, ({ sharesScreen }) => sharesScreen),
  );
  tell(
    'LoungePresenceState',
    peopleByChannel(house, userId, ({ inRoom }) => inRoom),
  );
}

const trackCheck: Check<SpotifyActivity> = record({
  title: text(300),
  artist: text(300),
  album: optional(text(300)),
  artwork: optional(text(500)),
});

export const presenceMethods = {
  RequestPresence: hubMethod([], ({ house, connection }) => {
    tellWhoIsHere(house, [connection]);
    tellActivities(house, [connection]);
  }),

  RequestDenPresence: hubMethod([], ({ house, connection }) => tellDens(house, connection)),

  SetStatus: hubMethod([oneOf('online', 'idle', 'dnd')], ({ house, user }, status) => {
    user.profile = { ...user.profile, status };
    tellWhoIsHere(house);
  }),

  SetAway: hubMethod([flag], ({ house, connection }, away) => {
    connection.isAway = away;
    tellWhoIsHere(house);
  }),

  SetActivity: hubMethod([orNull(text(200))], ({ house, connection }, game) => {
    // Clients repeat what is played: that is still the same session.
    if (connection.game === game) return;
    notePlayed(house, connection);
    Object.assign(connection, { game, gameSince: Date.now() });
    tellActivities(house);
  }),

  SetSpotifyActivity: hubMethod([orNull(trackCheck)], ({ house, connection }, track) => {
    connection.track = track;
    tellActivities(house);
  }),
} satisfies HubMethods<PresenceHubMethods>;

export const activityMethods = {
  GetActivitySharing: hubMethod([], ({ user }) => user.sharing),

  SetActivitySharing: hubMethod(
    [record({ enabled: flag, friends: flag, serverIds: list(text()) })],
    ({ house, user }, sharing) => {
      user.sharing = sharing;
      house.hub.tellPeople([user.id], 'ActivitySharingChanged', sharing);
      tellActivities(house);
      return sharing;
    },
  ),
} satisfies HubMethods<ActivityHubMethods>;
