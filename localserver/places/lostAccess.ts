import type { House, StoredServer } from '../house.ts';
import { putOutOfVoice } from '../talk/voice.ts';
import { may } from './membership.ts';

/** Closes the channels that are open on people's clients although they may not be there any more. */
export function endLostAccess(house: House, server: StoredServer) {
  for (const connection of house.hub.connections) {
    const { userId, joinedChannels, voiceChannelId } = connection;
    for (const channelId of server.channels.keys()) {
      if (!may(server, userId, 'ViewChannels')) joinedChannels.delete(channelId);
      if (channelId === voiceChannelId && !may(server, userId, 'Connect')) putOutOfVoice(house, connection);
    }
  }
}
