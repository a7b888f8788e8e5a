import type { Database } from '../database.ts';
import { isAllowedInDen } from '../dens/entry.ts';
import type { Connection } from '../hub/connections.ts';
import { sendPeopleInChannels } from '../people/presence.ts';
import { removeFromRoom } from '../rooms/people.ts';
import { dismissMusicBot, MUSIC_BOT_ID, sendMusicTo } from '../voice/music.ts';
import { hideVideoIfNotAllowed, muteIfNotAllowed, removeFromVoice } from '../voice/voice.ts';
import { isAllowed } from './membership.ts';
import type { StoredServer } from './stored.ts';

/**
 * Removes a connection from its voice channel. For the music bot, also stops the music, because it has
 * no client that could do so.
 */
function endVoice(database: Database, connection: Connection) {
  if (connection.userId === MUSIC_BOT_ID) dismissMusicBot(database, connection.voiceChannelId ?? '');
  else removeFromVoice(database, connection);
}

/**
 * Stops sending messages to people who can no longer see the channels. In voice channels, removes people who can no longer
 * connect, mutes those who can no longer speak, and hides the video of those who can no longer show it. This includes lost
 * connections, because those people may still be talking to others.
 */
export function endLostAccess(database: Database, server: StoredServer) {
  for (const connection of [...database.hub.connections, ...database.hub.lost]) {
    const { userId, joinedChannels, voiceChannelId } = connection;
    if (!isAllowed(server, userId, 'ViewChannels')) {
      for (const channelId of server.channels.keys()) joinedChannels.delete(channelId);
    }
    if (!server.channels.has(voiceChannelId ?? '')) continue;
    if (!isAllowed(server, userId, 'Connect')) endVoice(database, connection);
    else if (userId !== MUSIC_BOT_ID) {
      muteIfNotAllowed(database, connection);
      hideVideoIfNotAllowed(database, connection);
    }
  }
}

/** Sends the lists of people and the current music to users who may have gained access to channels. */
export function sendGainedAccess(database: Database, userIds: Iterable<string>) {
  const ids = new Set(userIds);
  for (const connection of database.hub.connections) {
    if (!connection.isLive || !ids.has(connection.userId)) continue;
    sendPeopleInChannels(database, connection);
    sendMusicTo(database, connection.userId);
  }
}

/** Removes everyone from a channel that is being deleted. */
export function removeEveryoneFromChannel(database: Database, channelId: string) {
  for (const connection of [...database.hub.connections, ...database.hub.lost]) {
    connection.joinedChannels.delete(channelId);
    if (connection.voiceChannelId === channelId) endVoice(database, connection);
  }
  for (const visitor of database.lounge.getPeople(channelId)) removeFromRoom(database, visitor);
}

/**
 * Removes people from a den's voice room when their visit is over. The music bot has no visit: it joins
 * and leaves with the music.
 */
export function endLostDenCalls(database: Database) {
  for (const connection of database.hub.connections) {
    const { userId, voiceChannelId } = connection;
    if (!voiceChannelId || !database.accounts.has(voiceChannelId)) continue;
    const isBot = database.accounts.get(userId)?.profile.isBot;
    if (!isBot && !isAllowedInDen(database, voiceChannelId, userId)) removeFromVoice(database, connection);
  }
}
