import type { ActivityHubMethods } from '#contract/people/activity.ts';
import type { ChannelUsers, PresenceHubMethods, SpotifyActivity } from '#contract/people/presence.ts';
import { type Check, flag, list, oneOf, orNull, record, text } from '#rules/checks.ts';
import type { Database } from '../database.ts';
import type { Connection } from '../hub/connections.ts';
import { type HubMethods, hubMethod } from '../hub/methods.ts';
import { findChannel, getViewers, getVisibleChannelIds } from '../places/membership.ts';
import { savePlayTime, sharesWith } from './activity.ts';

/** Returns the ids of people who have at least one matching connection. */
export function findPeopleWith({ hub }: Database, matches: (connection: Connection) => boolean): string[] {
  return [...new Set([...hub.connections].filter(matches).map(({ userId }) => userId))];
}

/** Sends the lists of people who are online, away, busy or on a phone. Everyone gets them if no connections are given. */
export function sendPresenceLists(database: Database, to: Iterable<Connection> = database.hub.connections) {
  const online = findPeopleWith(database, () => true);
  const present = new Set(findPeopleWith(database, ({ isAway }) => !isAway));
  const atDesk = new Set(findPeopleWith(database, ({ onPhone }) => !onPhone));
  const withStatus = (status: string) =>
    online.filter(id => database.accounts.get(id)?.profile.status === status);
  const away = new Set([...online.filter(id => !present.has(id)), ...withStatus('idle')]);
  for (const { send } of to) {
    send('PresenceChanged', online);
    send('AwayChanged', [...away]);
    send('DndChanged', withStatus('dnd'));
    send(
      'PhoneChanged',
      online.filter(id => !atDesk.has(id)),
    );
  }
}

/** Sends each connection the games and music that its user is allowed to see. */
export function sendActivities(database: Database, to: Iterable<Connection> = database.hub.connections) {
  for (const { userId: viewerId, send } of to) {
    const games: Record<string, string> = {};
    const tracks: Record<string, SpotifyActivity> = {};
    for (const { userId, game, track } of database.hub.connections) {
      const person = database.accounts.get(userId);
      if (!person || !sharesWith(database, person, viewerId)) continue;
      if (game) games[userId] = game;
      if (track) tracks[userId] = track;
    }
    send('ActivityChanged', games);
    send('SpotifyActivityChanged', tracks);
  }
}

const isInOwnDen = ({ lounge }: Database, userId: string) =>
  lounge.getPeople(userId).some(person => person.userId === userId);

export const getPeopleInOwnDen = (database: Database): string[] =>
  [...database.accounts.keys()].filter(userId => isInOwnDen(database, userId));

const sendPeopleInDens = (database: Database, { send }: Connection) =>
  send('DenPresenceState', getPeopleInOwnDen(database));

export function sendDenPresence(database: Database, userId: string) {
  database.hub.sendToEveryone('DenPresenceChanged', { userId, inMyRoom: isInOwnDen(database, userId) });
}

export const getPeopleInRoom = ({ lounge }: Database, channelId: string): string[] => [
  ...new Set(lounge.getPeople(channelId).map(({ userId }) => userId)),
];

/** Sends the list of people in a channel's 3D room to everyone who can see the channel, and to the person who just left. */
export function sendLoungePresence(database: Database, channelId: string, leaverId?: string) {
  const server = findChannel(database, channelId)?.server;
  const viewers = server ? getViewers(server) : [];
  database.hub.sendToPeople([...viewers, leaverId ?? ''], 'LoungePresenceChanged', {
    channelId,
    userIds: getPeopleInRoom(database, channelId),
  });
}

/**
 * Returns the channels that this person can see, with the people that `findPeople` finds there. Leaves out empty channels.
 */
function peopleByChannel(
  database: Database,
  viewerId: string,
  findPeople: (channelId: string) => readonly string[],
): ChannelUsers[] {
  return [...database.servers.values()]
    .flatMap(server => getVisibleChannelIds(server, viewerId))
    .map(channelId => ({ channelId, userIds: findPeople(channelId) }))
    .filter(({ userIds }) => userIds.length > 0);
}

/** Sends the lists of people in all channels that this connection's user can see. */
export function sendPeopleInChannels(database: Database, { userId, send }: Connection) {
  const inVoice = (channelId: string) => findPeopleWith(database, one => one.voiceChannelId === channelId);
  const sharing = (channelId: string) =>
    findPeopleWith(database, one => one.voiceChannelId === channelId && one.sharesScreen);
  const inRoom = (channelId: string) => getPeopleInRoom(database, channelId);
  send('VoicePresenceState', peopleByChannel(database, userId, inVoice));
  send('ScreenShareState', peopleByChannel(database, userId, sharing));
  send('LoungePresenceState', peopleByChannel(database, userId, inRoom));
}

/** Sends a new connection everyone's activities, and the people in dens, voice channels and 3D rooms. */
export function sendCurrentState(database: Database, connection: Connection) {
  sendActivities(database, [connection]);
  sendPeopleInDens(database, connection);
  sendPeopleInChannels(database, connection);
}

const trackCheck: Check<SpotifyActivity> = record({
  title: text(300),
  artist: orNull(text(300)),
  album: orNull(text(300)),
  artwork: orNull(text(500)),
});

export const presenceMethods = {
  RequestPresence: hubMethod([], ({ database, connection }) => {
    sendPresenceLists(database, [connection]);
    sendActivities(database, [connection]);
  }),

  RequestDenPresence: hubMethod([], ({ database, connection }) => sendPeopleInDens(database, connection)),

  SetStatus: hubMethod([oneOf('online', 'idle', 'dnd')], ({ database, user }, status) => {
    user.profile = { ...user.profile, status };
    sendPresenceLists(database);
  }),

  SetAway: hubMethod([flag], ({ database, connection }, away) => {
    connection.isAway = away;
    sendPresenceLists(database);
  }),

  SetActivity: hubMethod([orNull(text(200))], ({ database, connection }, game) => {
    // Clients can send the same game again. That doesn't restart the time played.
    if (connection.game === game) return;
    savePlayTime(database, connection);
    Object.assign(connection, { game, gameSince: Date.now() });
    sendActivities(database);
  }),

  SetSpotifyActivity: hubMethod([orNull(trackCheck)], ({ database, connection }, track) => {
    connection.track = track;
    sendActivities(database);
  }),
} satisfies HubMethods<PresenceHubMethods>;

export const activityMethods = {
  GetActivitySharing: hubMethod([], ({ user }) => user.sharing),

  SetActivitySharing: hubMethod(
    [record({ enabled: flag, friends: flag, serverIds: list(text()) })],
    ({ database, user }, sharing) => {
      user.sharing = sharing;
      database.hub.sendToPeople([user.id], 'ActivitySharingChanged', sharing);
      sendActivities(database);
      return sharing;
    },
  ),
} satisfies HubMethods<ActivityHubMethods>;
