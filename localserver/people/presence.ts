import type { ActivityHubMethods } from '#contract/people/activity.ts';
import type { ChannelUsers, PresenceHubMethods, SpotifyActivity } from '#contract/people/presence.ts';
import { type Check, flag, list, oneOf, orNull, record, text } from '#rules/checks.ts';
import type { Database } from '../database.ts';
import type { Connection } from '../hub/connections.ts';
import { type HubMethods, hubMethod } from '../hub/methods.ts';
import { channelIdsSeenBy, findChannel, viewersOf } from '../places/membership.ts';
import { notePlayed, sharesWith } from './activity.ts';

/** Returns the ids of people who have at least one matching connection. */
export function peopleWith({ hub }: Database, holds: (connection: Connection) => boolean): string[] {
  return [...new Set([...hub.connections].filter(holds).map(({ userId }) => userId))];
}

/** Sends the lists of who is online, away, busy and on a phone. Everyone gets them if no connections are given. */
export function tellWhoIsHere(database: Database, to: Iterable<Connection> = database.hub.connections) {
  const online = peopleWith(database, () => true);
  const present = new Set(peopleWith(database, ({ isAway }) => !isAway));
  const atDesk = new Set(peopleWith(database, ({ onPhone }) => !onPhone));
  const withStatus = (status: string) =>
    online.filter(id => database.accounts.get(id)?.profile.status === status);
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

/** Sends what people play and listen to, as far as each connection's user is allowed to see it. */
export function tellActivities(database: Database, to: Iterable<Connection> = database.hub.connections) {
  for (const { userId: viewerId, tell } of to) {
    const games: Record<string, string> = {};
    const tracks: Record<string, SpotifyActivity> = {};
    for (const { userId, game, track } of database.hub.connections) {
      const person = database.accounts.get(userId);
      if (!person || !sharesWith(database, person, viewerId)) continue;
      if (game) games[userId] = game;
      if (track) tracks[userId] = track;
    }
    tell('ActivityChanged', games);
    tell('SpotifyActivityChanged', tracks);
  }
}

const isInOwnDen = ({ lounge }: Database, userId: string) =>
  lounge.peopleIn(userId).some(person => person.userId === userId);

/** Returns the people who are in their own den. */
export const peopleInOwnDen = (database: Database): string[] =>
  [...database.accounts.keys()].filter(userId => isInOwnDen(database, userId));

const tellDens = (database: Database, { tell }: Connection) =>
  tell('DenPresenceState', peopleInOwnDen(database));

/** Notifies everyone whether this person is in their own den. */
export function tellDenPresence(database: Database, userId: string) {
  database.hub.tellEveryone('DenPresenceChanged', { userId, inMyRoom: isInOwnDen(database, userId) });
}

/** Returns the people in the 3D room of a voice channel. */
export const peopleInRoom = ({ lounge }: Database, channelId: string): string[] => [
  ...new Set(lounge.peopleIn(channelId).map(({ userId }) => userId)),
];

/** Sends who is in a channel's 3D room to everyone who can see the channel, and to the person who just left. */
export function tellLoungePresence(database: Database, channelId: string, leaverId?: string) {
  const server = findChannel(database, channelId)?.server;
  const viewers = server ? viewersOf(server) : [];
  database.hub.tellPeople([...viewers, leaverId ?? ''], 'LoungePresenceChanged', {
    channelId,
    userIds: peopleInRoom(database, channelId),
  });
}

/**
 * Returns the channels that this person can see, with the people that `peopleIn` finds there. Leaves out empty channels.
 */
function peopleByChannel(
  database: Database,
  viewerId: string,
  peopleIn: (channelId: string) => readonly string[],
): ChannelUsers[] {
  return [...database.servers.values()]
    .flatMap(server => channelIdsSeenBy(server, viewerId))
    .map(channelId => ({ channelId, userIds: peopleIn(channelId) }))
    .filter(({ userIds }) => userIds.length > 0);
}

/** Sends who is in the channels that this connection's user can see. */
export function tellChannels(database: Database, { userId, tell }: Connection) {
  const inVoice = (channelId: string) => peopleWith(database, one => one.voiceChannelId === channelId);
  const sharing = (channelId: string) =>
    peopleWith(database, one => one.voiceChannelId === channelId && one.sharesScreen);
  const inRoom = (channelId: string) => peopleInRoom(database, channelId);
  tell('VoicePresenceState', peopleByChannel(database, userId, inVoice));
  tell('ScreenShareState', peopleByChannel(database, userId, sharing));
  tell('LoungePresenceState', peopleByChannel(database, userId, inRoom));
}

/** Sends what everyone is doing right now. */
export function tellWhatHappens(database: Database, connection: Connection) {
  tellActivities(database, [connection]);
  tellDens(database, connection);
  tellChannels(database, connection);
}

const trackCheck: Check<SpotifyActivity> = record({
  title: text(300),
  artist: orNull(text(300)),
  album: orNull(text(300)),
  artwork: orNull(text(500)),
});

export const presenceMethods = {
  RequestPresence: hubMethod([], ({ database, connection }) => {
    tellWhoIsHere(database, [connection]);
    tellActivities(database, [connection]);
  }),

  RequestDenPresence: hubMethod([], ({ database, connection }) => tellDens(database, connection)),

  SetStatus: hubMethod([oneOf('online', 'idle', 'dnd')], ({ database, user }, status) => {
    user.profile = { ...user.profile, status };
    tellWhoIsHere(database);
  }),

  SetAway: hubMethod([flag], ({ database, connection }, away) => {
    connection.isAway = away;
    tellWhoIsHere(database);
  }),

  SetActivity: hubMethod([orNull(text(200))], ({ database, connection }, game) => {
    // Clients repeat the current game. That doesn't start a new session.
    if (connection.game === game) return;
    notePlayed(database, connection);
    Object.assign(connection, { game, gameSince: Date.now() });
    tellActivities(database);
  }),

  SetSpotifyActivity: hubMethod([orNull(trackCheck)], ({ database, connection }, track) => {
    connection.track = track;
    tellActivities(database);
  }),
} satisfies HubMethods<PresenceHubMethods>;

export const activityMethods = {
  GetActivitySharing: hubMethod([], ({ user }) => user.sharing),

  SetActivitySharing: hubMethod(
    [record({ enabled: flag, friends: flag, serverIds: list(text()) })],
    ({ database, user }, sharing) => {
      user.sharing = sharing;
      database.hub.tellPeople([user.id], 'ActivitySharingChanged', sharing);
      tellActivities(database);
      return sharing;
    },
  ),
} satisfies HubMethods<ActivityHubMethods>;
