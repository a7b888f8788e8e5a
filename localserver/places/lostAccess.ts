import type { Database } from '../database.ts';
import { mayBeInDen } from '../dens/entry.ts';
import type { Connection } from '../hub/connections.ts';
import { tellChannels } from '../people/presence.ts';
import { putOutOfRoom } from '../rooms/people.ts';
import { dismissMusicBot, MUSIC_BOT_ID, tellMusicTo } from '../voice/music.ts';
import { hidePictures, putOutOfVoice, silence } from '../voice/voice.ts';
import { may } from './membership.ts';
import type { StoredServer } from './stored.ts';

/** The music bot has no client that would hear of it: its music ends with its stay. */
function endVoice(database: Database, connection: Connection) {
  if (connection.userId === MUSIC_BOT_ID) dismissMusicBot(database, connection.voiceChannelId ?? '');
  else putOutOfVoice(database, connection);
}

/**
 * Closes the channels that are open on people's clients although they may not be there any more, and silences and
 * hides people who may not speak or show pictures any more. A client that has lost the server may still be heard.
 */
export function endLostAccess(database: Database, server: StoredServer) {
  for (const connection of [...database.hub.connections, ...database.hub.lost]) {
    const { userId, joinedChannels, voiceChannelId } = connection;
    if (!may(server, userId, 'ViewChannels')) {
      for (const channelId of server.channels.keys()) joinedChannels.delete(channelId);
    }
    if (!server.channels.has(voiceChannelId ?? '')) continue;
    if (!may(server, userId, 'Connect')) endVoice(database, connection);
    else if (userId !== MUSIC_BOT_ID) {
      silence(database, connection);
      hidePictures(database, connection);
    }
  }
}

/** People who may see other channels now hear who is there, and what plays. */
export function showGainedAccess(database: Database, userIds: Iterable<string>) {
  const ids = new Set(userIds);
  for (const connection of database.hub.connections) {
    if (!connection.isLive || !ids.has(connection.userId)) continue;
    tellChannels(database, connection);
    tellMusicTo(database, connection.userId);
  }
}

/** Nobody goes on talking or sitting in a channel that is deleted. */
export function putOutOfChannel(database: Database, channelId: string) {
  for (const connection of [...database.hub.connections, ...database.hub.lost]) {
    connection.joinedChannels.delete(channelId);
    if (connection.voiceChannelId === channelId) endVoice(database, connection);
  }
  for (const visitor of database.lounge.peopleIn(channelId)) putOutOfRoom(database, visitor);
}

/** Nobody goes on listening in a den once the visit is over. The music bot comes and goes with the music. */
export function endLostDenCalls(database: Database) {
  for (const connection of database.hub.connections) {
    const { userId, voiceChannelId } = connection;
    if (!voiceChannelId || !database.accounts.has(voiceChannelId)) continue;
    const isBot = database.accounts.get(userId)?.profile.isBot;
    if (!isBot && !mayBeInDen(database, voiceChannelId, userId)) putOutOfVoice(database, connection);
  }
}
