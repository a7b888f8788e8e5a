import { VOICE_INVITE_MIME } from '#contract/chat/direct.ts';
import type { PermissionName } from '#contract/places/roles.ts';
import type { VoiceHubMethods } from '#contract/voice/calls.ts';
import { flag, orNull, text } from '#rules/checks.ts';
import { opaqueId, Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import { checkDenAccess } from '../dens/entry.ts';
import type { Connection } from '../hub/connections.ts';
import { type Caller, type HubMethods, hubMethod } from '../hub/methods.ts';
import { getOrCreateConversation } from '../messages/direct.ts';
import { postDirect } from '../messages/post.ts';
import { type Account, isBlockBetween } from '../people/accounts.ts';
import { getAccount, toPublicUser } from '../people/directory.ts';
import { findPeopleWith } from '../people/presence.ts';
import { findChannel, getChannelFor, getViewers, isAllowed } from '../places/membership.ts';
import {
  findEarlierPeer,
  getPeers,
  joinPeers,
  leavePeers,
  resumePeer,
  sendSound,
  sendStreamKinds,
  signalCheck,
  signalPeer,
} from './peers.ts';

/** Checks that a person can enter a voice channel, or the voice room of a den, whose id is the owner's id. */
function checkVoiceAccess(database: Database, user: Account, channelId: string, permission: PermissionName) {
  if (database.accounts.has(channelId)) {
    checkDenAccess(database, channelId, user);
    return;
  }
  const { channel } = getChannelFor(database, user, channelId, permission);
  if (channel.type !== 'Voice') throw new Refusal(400, "That isn't a voice channel.");
}

/** Sends the server's members the lists of people who are in the channel, and who are sharing their screen there. */
export function sendPresence(database: Database, channelId: string) {
  const server = findChannel(database, channelId)?.server;
  if (!server) return;
  const isHere = (one: Connection) => one.voiceChannelId === channelId;
  const here = findPeopleWith(database, isHere);
  const sharing = findPeopleWith(database, one => isHere(one) && one.sharesScreen);
  const people = getViewers(server);
  database.hub.sendToPeople(people, 'VoicePresenceChanged', { channelId, userIds: here });
  database.hub.sendToPeople(people, 'ScreenShareChanged', { channelId, userIds: sharing });
}

/** Sends the viewers of each shared screen to everyone in the channel. */
function sendWatchers(database: Database, channelId: string) {
  const here = [...database.hub.connections].filter(one => one.voiceChannelId === channelId);
  const watchers = Object.fromEntries(
    here
      .filter(({ sharesScreen }) => sharesScreen)
      .map(({ userId: sharer }) => [
        sharer,
        here.filter(one => one.watches.has(sharer)).map(one => one.userId),
      ]),
  );
  for (const { send } of here) send('WatchersChanged', { channelId, watchers });
}

/** Sends everything that changes when someone joins or leaves, or starts or stops sharing. */
function sendVoiceChanges(database: Database, channelId: string) {
  sendPresence(database, channelId);
  sendWatchers(database, channelId);
}

/** Ends someone's screen share. Removes its viewers, so that they choose again whether to watch the next one. */
function endSharing(database: Database, connection: Connection) {
  connection.sharesScreen = false;
  const here = getPeers(database, 'voiceChannelId', connection.voiceChannelId ?? '');
  for (const { watches } of here) watches.delete(connection.userId);
}

export function leaveVoice(database: Database, connection: Connection) {
  const { voiceChannelId } = connection;
  if (!voiceChannelId) return;
  endSharing(database, connection);
  leavePeers(database, 'voiceChannelId', connection);
  connection.watches.clear();
  sendVoiceChanges(database, voiceChannelId);
}

/** Called when a connection drops. Its place in the channel is kept, but the person disappears from everyone's lists. */
export function handleLostVoice(database: Database, { voiceChannelId }: Connection) {
  if (voiceChannelId) sendVoiceChanges(database, voiceChannelId);
}

/** Removes the person from a voice channel on this client, and notifies the client. */
export function removeFromVoice(database: Database, connection: Connection) {
  if (connection.voiceChannelId) connection.send('VoiceMoved', { channelId: connection.voiceChannelId });
  leaveVoice(database, connection);
}

/** Audio goes directly from client to client. The server can only ask the other clients not to play it. */
function canSpeak(database: Database, { userId, voiceChannelId }: Connection): boolean {
  const server = findChannel(database, voiceChannelId ?? '')?.server;
  return !server || isAllowed(server, userId, 'Speak');
}

/**
 * Reports someone as muted if they aren't allowed to speak in their voice channel. When they are allowed to speak again,
 * they have to unmute themselves.
 */
export function muteIfNotAllowed(database: Database, connection: Connection) {
  const last = connection.sound.voiceChannelId;
  if (last?.muted || canSpeak(database, connection)) return;
  const sound = { muted: true, deafened: last?.deafened ?? false, speaking: false };
  sendSound(database, 'voiceChannelId', connection, sound);
}

/** Hides someone's camera and screen from everyone in their voice channel if they aren't allowed to show video any more. */
export function hideVideoIfNotAllowed(database: Database, connection: Connection) {
  const { userId, voiceChannelId } = connection;
  const server = findChannel(database, voiceChannelId ?? '')?.server;
  if (!voiceChannelId || !server || isAllowed(server, userId, 'Video')) return;
  sendStreamKinds(database, 'voiceChannelId', connection, { cameraStreamId: null, screenStreamId: null });
  if (!connection.sharesScreen) return;
  endSharing(database, connection);
  sendVoiceChanges(database, voiceChannelId);
}

function join({ database, user, connection }: Caller, channelId: string) {
  checkVoiceAccess(database, user, channelId, 'Connect');
  // A person can be in one voice channel at a time, on one device.
  for (const other of [...database.hub.connections, ...database.hub.lost]) {
    if (other.userId === user.id && other !== connection) removeFromVoice(database, other);
  }
  leaveVoice(database, connection);
  joinPeers(database, 'voiceChannelId', connection, channelId);
  muteIfNotAllowed(database, connection);
  sendVoiceChanges(database, channelId);
}

export const voiceMethods = {
  JoinVoice: hubMethod([text()], (caller, channelId) => join(caller, channelId)),

  ResumeVoice: hubMethod([text(), text()], (caller, channelId, previousId) => {
    const { database, user, connection } = caller;
    checkVoiceAccess(database, user, channelId, 'Connect');
    const place = findEarlierPeer(database, 'voiceChannelId', connection, channelId, previousId);
    if (place) {
      connection.sharesScreen = place.sharesScreen;
      for (const userId of place.watches) connection.watches.add(userId);
      resumePeer(database, 'voiceChannelId', connection, place);
      muteIfNotAllowed(database, connection);
      sendVoiceChanges(database, channelId);
    } else if (
      [...database.hub.connections].some(one => one.isLive && one.userId === user.id && one.voiceChannelId)
    ) {
      // The person continued on another device while this client was offline.
      connection.send('VoiceMoved', { channelId });
    } else {
      join(caller, channelId);
    }
  }),

  LeaveVoice: hubMethod([text()], ({ database, connection }, channelId) => {
    if (connection.voiceChannelId === channelId) leaveVoice(database, connection);
  }),

  Signal: hubMethod([text(), signalCheck], (caller, connectionId, payload) =>
    signalPeer(caller, 'voiceChannelId', connectionId, payload),
  ),

  VoiceState: hubMethod(
    [text(), flag, flag, flag],
    ({ database, connection }, channelId, muted, deafened, speaking) => {
      if (connection.voiceChannelId !== channelId) return;
      const isHeard = canSpeak(database, connection);
      const sound = { muted: muted || !isHeard, deafened, speaking: speaking && isHeard };
      sendSound(database, 'voiceChannelId', connection, sound);
    },
  ),

  VideoKinds: hubMethod(
    [text(), orNull(text()), orNull(text())],
    (caller, channelId, cameraStreamId, screenStreamId) => {
      const { database, user, connection } = caller;
      if (connection.voiceChannelId !== channelId) return;
      // Clients only show streams that were announced.
      if (cameraStreamId || screenStreamId) checkVoiceAccess(database, user, channelId, 'Video');
      sendStreamKinds(database, 'voiceChannelId', connection, { cameraStreamId, screenStreamId });
    },
  ),

  ScreenShare: hubMethod([text(), flag], ({ database, user, connection }, channelId, sharing) => {
    if (connection.voiceChannelId !== channelId) return;
    if (sharing) checkVoiceAccess(database, user, channelId, 'Video');
    // Clients repeat this after every reconnect.
    if (sharing === connection.sharesScreen) return;
    if (sharing) connection.sharesScreen = true;
    else endSharing(database, connection);
    sendVoiceChanges(database, channelId);
  }),

  WatchScreen: hubMethod(
    [text(), text(), flag],
    ({ database, connection }, channelId, sharerUserId, watching) => {
      if (connection.voiceChannelId !== channelId) return;
      if (watching) connection.watches.add(sharerUserId);
      else connection.watches.delete(sharerUserId);
      sendWatchers(database, channelId);
    },
  ),

  PlaySound: hubMethod([text(), opaqueId], ({ database, user, connection }, channelId, soundId) => {
    const { server } = getChannelFor(database, user, channelId, 'UseSoundboard');
    const sound = server.sounds.get(`${soundId}`);
    if (!sound || connection.voiceChannelId !== channelId) return;
    for (const { send } of getPeers(database, 'voiceChannelId', channelId)) {
      send('SoundboardPlayed', { url: sound.url, userId: user.id });
    }
  }),

  InviteToVoice: hubMethod([text(), text()], ({ database, user }, channelId, userId) => {
    const { server, channel } = getChannelFor(database, user, channelId);
    const friend = getAccount(database, userId);
    const serverId = server.info.id;
    if (!server.members.has(friend.id)) throw new Refusal(403, "That person isn't a member of this server.");
    if (!isAllowed(server, friend.id, 'Connect'))
      throw new Refusal(403, "That person doesn't have access to this channel.");
    if (isBlockBetween(user, friend)) throw new Refusal(403, "You can't invite this person.");
    const invite = { from: toPublicUser(user), serverId, channelId, channelName: channel.name };
    database.hub.sendToPeople([friend.id], 'VoiceInviteReceived', invite);
    // Friends also get the invite as a direct message, in case they are offline now.
    if (!user.friends.has(friend.id)) return;
    const conversation = getOrCreateConversation(database, user.id, friend.id);
    postDirect(database, conversation, {
      authorId: user.id,
      content: '',
      attachment: {
        url: `voice:${serverId}:${channelId}`,
        name: channel.name,
        type: VOICE_INVITE_MIME,
        size: 0,
      },
    });
  }),
} satisfies HubMethods<VoiceHubMethods>;
