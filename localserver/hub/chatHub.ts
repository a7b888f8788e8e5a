/*
 * Joins the methods of all areas into one chat hub and defines what happens as a connection opens,
 * becomes ready and closes. `open` merely builds the connection; it enters the shared set in
 * `ready`, after the handshake. `closed` takes it out again, then settles calls, voice, play time
 * and presence.
 */
import type { ChatHubEvents, ChatHubMethods } from '#contract/chatHub.ts';
import { denEntryMethods } from '../dens/entry.ts';
import { denMusicMethods } from '../dens/music.ts';
import { watchMethods } from '../library/watch/sharing.ts';
import { directMethods } from '../messages/direct.ts';
import { messageMethods } from '../messages/messages.ts';
import { savePlayTime } from '../people/activity.ts';
import {
  activityMethods,
  presenceMethods,
  sendActivities,
  sendCurrentState,
  sendPresenceLists,
} from '../people/presence.ts';
import { callMethods, handleLostCaller, leaveCall, sendRingingCalls } from '../voice/calls.ts';
import { musicMethods, sendMusicTo } from '../voice/music.ts';
import { keepLostPeer } from '../voice/peers.ts';
import { handleLostVoice, leaveVoice, voiceMethods } from '../voice/voice.ts';
import { type Connection, createConnection } from './connections.ts';
import type { HubMethods } from './methods.ts';
import { serveHub } from './serveHub.ts';

/**
 * If two areas define the same name, the later spread wins.
 */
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
  // Any `device` value other than `phone`, or none, counts as not on the phone.
  open: (id, user, send, url) =>
    createConnection(id, user.id, send, url.searchParams.get('device') === 'phone'),
  ready(database, connection) {
    // Comes first, so that whatever the calls below send through the hub can reach this client
    // too.
    database.hub.connections.add(connection);
    sendPresenceLists(database);
    sendCurrentState(database, connection);
    sendMusicTo(database, connection.userId);
    sendRingingCalls(database, connection);
  },
  closed(database, connection, hasSignedOut) {
    // Removed before the calls below, so that they no longer send to it through the hub.
    database.hub.connections.delete(connection);
    const user = database.accounts.get(connection.userId);
    if (user) user.lastSeenAt = new Date().toISOString();
    // Signing out gives up the call and voice channel first; the steps for lost connections below
    // run in either case.
    if (hasSignedOut) {
      leaveCall(database, connection);
      leaveVoice(database, connection);
    }
    keepLostPeer(database, connection);
    handleLostVoice(database, connection);
    handleLostCaller(database, connection);
    savePlayTime(database, connection);
    sendPresenceLists(database);
    if (connection.game || connection.track) sendActivities(database);
  },
});
