import type { ChatHubEvents } from '#contract/chatHub.ts';
import type { SpotifyActivity } from '#contract/people/presence.ts';
import { type Client, Hub, type SendEvent } from './hub.ts';

/** A person's audio state, as their client last reported it. */
export type PeerSound = {
  readonly muted: boolean;
  readonly deafened: boolean;
  readonly speaking: boolean;
};

/** One client at `/hubs/chat`, and the state that it reported about its user. A new connection starts without any of it. */
export type Connection = Client<ChatHubEvents> & {
  readonly onPhone: boolean;
  /** False for people of the demo household. They appear online, but have no client. */
  readonly isLive: boolean;
  /** Channels that are open on this client. */
  readonly joinedChannels: Set<string>;
  isAway: boolean;
  game: string | null;
  gameSince: number;
  track: SpotifyActivity | null;
  /** Conversation of the call that this client is in. */
  callId: string | null;
  voiceChannelId: string | null;
  sharesScreen: boolean;
  /** People whose screens this client is watching. */
  readonly watches: Set<string>;
  /** The client's audio state in the current call, and in the current voice channel. */
  readonly sound: { callId?: PeerSound; voiceChannelId?: PeerSound };
  /** When the connection dropped. Null while it is connected. */
  lostAt: number | null;
};

export function createConnection(
  id: string,
  userId: string,
  send: SendEvent<ChatHubEvents>,
  onPhone = false,
): Connection {
  return {
    id,
    userId,
    onPhone,
    isLive: true,
    send,
    joinedChannels: new Set(),
    isAway: false,
    game: null,
    gameSince: 0,
    track: null,
    callId: null,
    voiceChannelId: null,
    sharesScreen: false,
    watches: new Set(),
    sound: {},
    lostAt: null,
  };
}

/** The clients at `/hubs/chat`. */
export class ChatHub extends Hub<ChatHubEvents, Connection> {
  /** Connections that dropped out of a call or voice channel. Their clients may return. */
  readonly lost = new Set<Connection>();

  sendToChannel<Event extends keyof ChatHubEvents>(
    channelId: string,
    event: Event,
    ...args: ChatHubEvents[Event]
  ) {
    for (const { joinedChannels, send } of this.connections) {
      if (joinedChannels.has(channelId)) send(event, ...args);
    }
  }
}
