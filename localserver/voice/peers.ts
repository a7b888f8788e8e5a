import type { ChatHubEvents } from '#contract/chatHub.ts';
import type { SignalPayload, StreamKinds } from '#contract/voice/calls.ts';
import type { Check } from '#rules/checks.ts';
import { Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import type { Connection, PeerSound } from '../hub/connections.ts';
import type { Caller } from '../hub/methods.ts';

/**
 * Peers are clients in the same call or voice channel. They get events about each other and exchange signals. Calls
 * and voice channels work the same way, but have different events. `TalkKey` names the connection's field with the
 * id of the call or channel.
 */
const EVENTS = {
  callId: {
    participants: 'CallParticipants',
    joined: 'CallPeerJoined',
    left: 'CallPeerLeft',
    signal: 'CallSignal',
    sound: 'CallStateChanged',
    video: 'CallVideoKindsChanged',
  },
  voiceChannelId: {
    participants: 'VoiceParticipants',
    joined: 'VoicePeerJoined',
    left: 'VoicePeerLeft',
    signal: 'VoiceSignal',
    sound: 'VoiceStateChanged',
    video: 'VideoKindsChanged',
  },
} as const;

type TalkKey = keyof typeof EVENTS;
type PeerEvent = (typeof EVENTS)[TalkKey][keyof (typeof EVENTS)[TalkKey]];

/** How long a lost peer keeps its place and still counts as present. In a call, places are kept until the call ends. */
export const PLACE_KEPT_MS = 60_000;

/** Returns the clients in a call or voice channel, including lost ones that may return. */
export const getPeers = ({ hub }: Database, talkKey: TalkKey, id: string): Connection[] =>
  [...hub.connections, ...hub.lost].filter(one => one[talkKey] === id);

function getOtherPeers(database: Database, talkKey: TalkKey, connection: Connection): Connection[] {
  const id = connection[talkKey];
  return id ? getPeers(database, talkKey, id).filter(one => one !== connection) : [];
}

function sendToOthers<Event extends PeerEvent>(
  database: Database,
  talkKey: TalkKey,
  connection: Connection,
  event: Event,
  ...args: ChatHubEvents[Event]
) {
  for (const { send } of getOtherPeers(database, talkKey, connection)) send(event, ...args);
}

/** Sends the client the list of its peers. The peers themselves then report if they are muted. */
function sendParticipants(database: Database, talkKey: TalkKey, connection: Connection) {
  const participants = getOtherPeers(database, talkKey, connection)
    .filter(({ lostAt }) => lostAt === null)
    .map(({ userId, id }) => ({ userId, connectionId: id }));
  connection.send(EVENTS[talkKey].participants, { participants });
}

export function joinPeers(database: Database, talkKey: TalkKey, connection: Connection, id: string) {
  connection[talkKey] = id;
  connection.sound[talkKey] = undefined;
  sendParticipants(database, talkKey, connection);
  const joined = { userId: connection.userId, connectionId: connection.id };
  sendToOthers(database, talkKey, connection, EVENTS[talkKey].joined, joined);
}

export function leavePeers(database: Database, talkKey: TalkKey, connection: Connection) {
  const left = { connectionId: connection.id, userId: connection.userId, dropped: false };
  sendToOthers(database, talkKey, connection, EVENTS[talkKey].left, left);
  connection[talkKey] = null;
}

function sendDropped(database: Database, talkKey: TalkKey, connection: Connection) {
  const dropped = { connectionId: connection.id, userId: connection.userId, dropped: true };
  sendToOthers(database, talkKey, connection, EVENTS[talkKey].left, dropped);
}

/** Keeps the place of a connection that dropped. */
export function keepLostPeer(database: Database, connection: Connection) {
  if (!connection.callId && !connection.voiceChannelId) return;
  connection.lostAt = Date.now();
  database.hub.lost.add(connection);
  sendDropped(database, 'callId', connection);
  sendDropped(database, 'voiceChannelId', connection);
}

/**
 * Removes lost peers from voice channels if they didn't return in time, and notifies people who may
 * still be waiting for them.
 */
export function removeLostPeers(database: Database, now: number) {
  for (const connection of database.hub.lost) {
    if ((connection.lostAt ?? now) + PLACE_KEPT_MS >= now) continue;
    if (connection.voiceChannelId) leavePeers(database, 'voiceChannelId', connection);
    // In a call, the place is kept: two people can talk over their direct connection without the server.
    if (!connection.callId) database.hub.lost.delete(connection);
  }
}

/** Returns the place that the same person's client had on an earlier connection, if it is still kept. */
export const findEarlierPeer = (
  database: Database,
  talkKey: TalkKey,
  { userId }: Connection,
  id: string,
  from: string,
) => getPeers(database, talkKey, id).find(one => one.userId === userId && one.id === from);

/** Moves a client's place from its earlier connection to its new one. */
export function resumePeer(
  database: Database,
  talkKey: TalkKey,
  connection: Connection,
  previous: Connection,
) {
  // The server may not have noticed yet that the old connection is dead.
  if (previous.lostAt === null) sendDropped(database, talkKey, previous);
  connection[talkKey] = previous[talkKey];
  previous[talkKey] = null;
  sendParticipants(database, talkKey, connection);
  // Direct connections can survive even a long outage, so peers learn which connection this one replaces. If a client has
  // closed its direct connections, it notifies its peers itself.
  const joined = { userId: connection.userId, connectionId: connection.id, resumes: previous.id };
  sendToOthers(database, talkKey, connection, EVENTS[talkKey].joined, joined);
}

/** Only checks that the signal is an object, because the server relays signals without reading them. */
export const signalCheck: Check<SignalPayload> = value => {
  if (typeof value !== 'object' || value === null) throw new Refusal(400, "That isn't a signal.");
  return value as SignalPayload;
};

/** Passes a signal on, but only to a client in the same call or channel. */
export function signalPeer(
  { database, connection }: Pick<Caller, 'database' | 'connection'>,
  talkKey: TalkKey,
  connectionId: string,
  payload: SignalPayload,
) {
  const peer = getOtherPeers(database, talkKey, connection).find(({ id }) => id === connectionId);
  const signal = { fromConnectionId: connection.id, fromUserId: connection.userId, payload };
  peer?.send(EVENTS[talkKey].signal, signal);
}

/** Sends the others this person's audio state. */
export function sendSound(database: Database, talkKey: TalkKey, connection: Connection, sound: PeerSound) {
  connection.sound[talkKey] = sound;
  const { id: connectionId, userId } = connection;
  sendToOthers(database, talkKey, connection, EVENTS[talkKey].sound, { connectionId, userId, ...sound });
}

/** Sends the others the ids of this person's camera and screen streams. */
export function sendStreamKinds(
  database: Database,
  talkKey: TalkKey,
  connection: Connection,
  streams: Omit<StreamKinds, 'userId'>,
) {
  const kinds = { userId: connection.userId, ...streams };
  sendToOthers(database, talkKey, connection, EVENTS[talkKey].video, kinds);
}
