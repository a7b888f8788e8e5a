import type { ChatHubEvents, ChatHubMethods } from '#contract/chatHub.ts';
import { denEntryMethods } from '../dens/entry.ts';
import { denMusicMethods } from '../dens/music.ts';
import { watchMethods } from '../library/watch/sharing.ts';
import { directMethods } from '../messages/direct.ts';
import { messageMethods } from '../messages/messages.ts';
import { notePlayed } from '../people/activity.ts';
import {
  activityMethods,
  presenceMethods,
  tellActivities,
  tellWhatHappens,
  tellWhoIsHere,
} from '../people/presence.ts';
import { callMethods, leaveCall, loseFromCall, tellRinging } from '../voice/calls.ts';
import { musicMethods, tellMusicTo } from '../voice/music.ts';
import { losePeer } from '../voice/peers.ts';
import { leaveVoice, loseFromVoice, voiceMethods } from '../voice/voice.ts';
import { type Connection, newConnection } from './connections.ts';
import type { HubMethods } from './methods.ts';
import { serveHub } from './serveHub.ts';

const methods: HubMethods<ChatHubMethods> = {
  ...presenceMethods,
  ...activityMethods,
  ...messageMethods,
  ...directMethods,
  ...callMethods,
  ...voiceMethods,
  ...musicMethods,
  ...watchMethods,
  ...denEntryMethods,
  ...denMusicMethods,
};

export const serveChatHub = serveHub<ChatHubEvents, Connection>({
  methods,
  open: (id, user, tell, url) => newConnection(id, user.id, tell, url.searchParams.get('device') === 'phone'),
  ready(database, connection) {
    database.hub.connections.add(connection);
    tellWhoIsHere(database);
    tellWhatHappens(database, connection);
    tellMusicTo(database, connection.userId);
    tellRinging(database, connection);
  },
  heard: ({ unheard }) => unheard.splice(0),
  closed(database, connection, hasSignedOut) {
    database.hub.connections.delete(connection);
    const user = database.accounts.get(connection.userId);
    if (user) user.lastSeenAt = new Date().toISOString();
    if (hasSignedOut) {
      leaveCall(database, connection);
      leaveVoice(database, connection);
    }
    losePeer(database, connection);
    loseFromVoice(database, connection);
    loseFromCall(database, connection);
    notePlayed(database, connection);
    tellWhoIsHere(database);
    if (connection.game || connection.track) tellActivities(database);
  },
});
