/*
 * Runs voice channels: who sits in one, who shares or watches a screen, and the passing of signals
 * between clients. The state lives on the connections themselves, in voiceChannelId, sharesScreen
 * and watches, and lists of people are worked out from them each time. Hub methods change these
 * fields and then tell the others in the channel and, for presence, the server's members. Order
 * matters, because recipients are found through voiceChannelId: goodbyes go out before it is
 * cleared, greetings after it is set.
 */
import type { ChatHubEvents } from '#contract/chatHub.ts';
import type { SignalPayload, VoiceHubMethods } from '#contract/talk/calls.ts';
import { type Check, flag, orNull, Refusal, text } from '../checks.ts';
import type { House } from '../house.ts';
import type { Connection } from '../hub/connections.ts';
import { type Caller, type HubMethods, hubMethod } from '../hub/methods.ts';
import { accountById, publicUser } from '../people/directory.ts';
import { peopleWith } from '../people/presence.ts';
import { channelFor, findChannel, may } from '../places/membership.ts';
import { conversationToWriteIn } from './access.ts';
import { conversationOf } from './direct.ts';
import { postDirect } from './post.ts';

/** The others in the same voice channel. People of the demo household sit there without a client to talk to. */
function others({ hub }: House, { id, voiceChannelId }: Connection): Connection[] {
  // Without this, null would equal null below, and all live connections outside voice would count
  // as being together.
  if (!voiceChannelId) return [];
  return [...hub.connections].filter(
    one => one.voiceChannelId === voiceChannelId && one.id !== id && one.isLive,
  );
}

function tellOthers<Event extends keyof ChatHubEvents>(
  house: House,
  connection: Connection,
  event: Event,
  ...args: ChatHubEvents[Event]
) {
  for (const { tell } of others(house, connection)) tell(event, ...args);
}

/** Tells the server's members who is in the channel now, and who shares a screen there. */
function tellPresence(house: House, channelId: string) {
  // Works from the current state of the connections, so it has to be called after they have
  // changed. Both lists are sent in full, and only to members who may view channels.
  const server = findChannel(house, channelId)?.server;
  if (!server) return;
  const isHere = (one: Connection) => one.voiceChannelId === channelId;
  const here = peopleWith(house, isHere);
  const sharing = peopleWith(house, one => isHere(one) && one.sharesScreen);
  const people = [...server.members.keys()].filter(id => may(server, id, 'ViewChannels'));
  house.hub.tellPeople(people, 'VoicePresenceChanged', { channelId, userIds: here });
  house.hub.tellPeople(people, 'ScreenShareChanged', { channelId, userIds: sharing });
}

/** Tells the people in the channel who watches whose screen. */
function tellWatchers(house: House, channelId: string) {
  const here = [...house.hub.connections].filter(one => one.voiceChannelId === channelId);
  // Maps each sharer to the people watching: if Ann shares and Bo watches, the result is { Ann:
  // [Bo] } with their user ids. A sharer without watchers keeps an empty list.
  const watchers = Object.fromEntries(
    here
      .filter(({ sharesScreen }) => sharesScreen)
      .map(({ userId: sharer }) => [
        sharer,
        here.filter(one => one.watches.has(sharer)).map(one => one.userId),
      ]),
  );
  for (const { tell } of here) tell('WatchersChanged', { channelId, watchers });
}

/** Takes a connection out of its voice channel. `dropped`: it was lost, so it may come back. */
export function leaveVoice(house: House, connection: Connection, dropped = false) {
  const { id: connectionId, userId, voiceChannelId } = connection;
  if (!voiceChannelId) return;
  // Must come before voiceChannelId is cleared, or there would be no others left to tell.
  tellOthers(house, connection, 'VoicePeerLeft', { connectionId, userId, dropped });
  connection.voiceChannelId = null;
  // Sharing and watching belong to the stay in one channel, so they don't carry over to the next.
  connection.sharesScreen = false;
  connection.watches.clear();
  // Uses the id taken out at the top, since the field on the connection is null by now.
  tellPresence(house, voiceChannelId);
}

/** Ends the person's stay in a voice channel on this client, and tells the client so. */
export function putOutOfVoice(house: House, connection: Connection) {
  // Comes before leaveVoice, which clears the id that is sent here.
  if (connection.voiceChannelId) connection.tell('VoiceMoved', { channelId: connection.voiceChannelId });
  leaveVoice(house, connection);
}

function join({ house, user, connection }: Caller, channelId: string, resumes?: string) {
  // The checks come before anything is left, so a refused join keeps the person in their present
  // channel.
  const { channel } = channelFor(house, user, channelId, 'Connect');
  if (resumes) house.hub.checkResumes(connection, resumes);
  if (channel.type !== 'Voice') throw new Refusal(400, 'That is not a voice channel.');
  // A person is in one voice channel at a time, with one device.
  for (const other of house.hub.connections) {
    if (other.userId === user.id && other !== connection) putOutOfVoice(house, other);
  }
  // Also applies when the connection is in this same channel already: the others then see it leave
  // and join again.
  leaveVoice(house, connection);
  connection.voiceChannelId = channelId;

  const participants = others(house, connection).map(({ userId, id }) => ({ userId, connectionId: id }));
  // A resuming client isn't sent the list of participants. The others get the old connection id in
  // `resumes` and can match the newcomer to it.
  if (!resumes) connection.tell('VoiceParticipants', { participants });
  tellOthers(house, connection, 'VoicePeerJoined', { userId: user.id, connectionId: connection.id, resumes });
  tellPresence(house, channelId);
}

/** Clients describe their media links to each other; the server only passes it on. */
export const signalCheck: Check<SignalPayload> = value => {
  // null needs a test of its own because its typeof is 'object' too.
  if (typeof value !== 'object' || value === null) throw new Refusal(400, 'That is no signal.');
  return value as SignalPayload;
};

export const voiceMethods = {
  JoinVoice: hubMethod([text()], (caller, channelId) => join(caller, channelId)),

  ResumeVoice: hubMethod([text(), text()], (caller, channelId, previousConnectionId) =>
    join(caller, channelId, previousConnectionId),
  ),

  LeaveVoice: hubMethod([text()], ({ house, connection }, channelId) => {
    // A call that names another channel than the present one is ignored, so a late one can't end a
    // newer stay.
    if (connection.voiceChannelId === channelId) leaveVoice(house, connection);
  }),

  Signal: hubMethod([text(), signalCheck], ({ house, user, connection }, connectionId, payload) => {
    // The receiver is looked for among the others in the sender's channel only. If it isn't there,
    // the signal is dropped without an error.
    const peer = others(house, connection).find(({ id }) => id === connectionId);
    peer?.tell('VoiceSignal', { fromConnectionId: connection.id, fromUserId: user.id, payload });
  }),

  VoiceState: hubMethod([text(), flag, flag, flag], (caller, _channelId, muted, deafened, speaking) => {
    const { house, user, connection } = caller;
    const state = { userId: user.id, connectionId: connection.id, muted, deafened, speaking };
    tellOthers(house, connection, 'VoiceStateChanged', state);
  }),

  VideoKinds: hubMethod(
    [text(), orNull(text()), orNull(text())],
    ({ house, user, connection }, _channelId, cameraStreamId, screenStreamId) =>
      tellOthers(house, connection, 'VideoKindsChanged', { userId: user.id, cameraStreamId, screenStreamId }),
  ),

  ScreenShare: hubMethod([text(), flag], ({ house, connection }, channelId, sharing) => {
    if (connection.voiceChannelId !== channelId) return;
    // Changed first, because both functions below read it. When sharing stops, the sharer's entry
    // disappears from the watchers.
    connection.sharesScreen = sharing;
    tellPresence(house, channelId);
    tellWatchers(house, channelId);
  }),

  WatchScreen: hubMethod(
    [text(), text(), flag],
    ({ house, connection }, channelId, sharerUserId, watching) => {
      if (connection.voiceChannelId !== channelId) return;
      // Filed under the sharer's user id rather than a connection id, matching the lookup in
      // tellWatchers.
      if (watching) connection.watches.add(sharerUserId);
      else connection.watches.delete(sharerUserId);
      tellWatchers(house, channelId);
    },
  ),

  PlaySound: hubMethod([text(), text()], ({ house, user, connection }, channelId, soundId) => {
    const { server } = channelFor(house, user, channelId, 'UseSoundboard');
    const sound = server.sounds.get(soundId);
    // Being allowed to use the soundboard isn't enough: the player has to sit in the channel. An
    // unknown sound is ignored.
    if (!sound || connection.voiceChannelId !== channelId) return;
    const play = { url: sound.url, userId: user.id };
    // tellOthers leaves out the sender, so the player's own client is told separately.
    connection.tell('SoundboardPlayed', play);
    tellOthers(house, connection, 'SoundboardPlayed', play);
  }),

  InviteToVoice: hubMethod([text(), text()], ({ house, user }, channelId, userId) => {
    const { server, channel } = channelFor(house, user, channelId);
    const friend = accountById(house, userId);
    const serverId = server.info.id;
    if (!server.members.has(friend.id)) throw new Refusal(403, 'That person is not a member of this server.');
    const { id } = conversationOf(house, user.id, friend.id);
    // Comes before the invite goes out, so if writing to this person is refused, they aren't sent
    // the invite either.
    const conversation = conversationToWriteIn(house, user, id);
    const invite = { from: publicUser(user), serverId, channelId, channelName: channel.name };
    house.hub.tellPeople([friend.id], 'VoiceInviteReceived', invite);
    // Leaves the invite in the conversation as well, for someone who missed the event. The
    // attachment is no real file: its url only carries the ids, such as voice:s1:c5 for server s1
    // and channel c5.
    postDirect(house, conversation, {
      authorId: user.id,
      content: '',
      attachment: {
        url: `voice:${serverId}:${channelId}`,
        name: channel.name,
        type: 'application/quorvel.voice-invite',
        size: 0,
      },
    });
  }),
} satisfies HubMethods<VoiceHubMethods>;
