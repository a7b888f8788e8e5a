import type { ChatHubEvents } from '#contract/chatHub.ts';
import type { SpotifyActivity } from '#contract/people/presence.ts';
import { type Client, Hub, type Tell } from './hub.ts';

/** Whether a person speaks and hears, as their client last said. */
export type PeerSound = {
  readonly muted: boolean;
  readonly deafened: boolean;
  readonly speaking: boolean;
};

/** Something that was told to a client and may not have arrived. */
type Unheard = { readonly event: keyof ChatHubEvents; readonly tell: (to: Connection) => void };

/** One client at `/hubs/chat`, and what it says about its person. It all ends with the connection. */
export type Connection = Client<ChatHubEvents> & {
  readonly onPhone: boolean;
  /** False for people of the demo household, who seem connected but have no client. */
  readonly isLive: boolean;
  /** The channels on this client's screen. */
  readonly joinedChannels: Set<string>;
  isAway: boolean;
  game: string | null;
  /** When that game began. */
  gameSince: number;
  track: SpotifyActivity | null;
  /** The conversation of the call that this client is in. */
  callId: string | null;
  voiceChannelId: string | null;
  sharesScreen: boolean;
  /** The people whose screens it watches. */
  readonly watches: Set<string>;
  /** In the call and in the voice channel that it is in. */
  readonly sound: { callId?: PeerSound; voiceChannelId?: PeerSound };
  /** The ids of the earlier connections that it took the place of there: the client may not have heard that it did. */
  readonly resumed: { callId?: readonly string[]; voiceChannelId?: readonly string[] };
  /** What its peers did since it last gave a sign of life. */
  readonly unheard: Unheard[];
  /** When the connection broke without a word; null while it lives. */
  lostAt: number | null;
};

export function newConnection(
  id: string,
  userId: string,
  tell: Tell<ChatHubEvents>,
  onPhone = false,
): Connection {
  return {
    id,
    userId,
    onPhone,
    isLive: true,
    tell,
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
    resumed: {},
    unheard: [],
    lostAt: null,
  };
}

/** The clients at `/hubs/chat`. */
export class ChatHub extends Hub<ChatHubEvents, Connection> {
  /** Gone from a call or voice channel without a word: their clients may come back to it. */
  readonly lost = new Set<Connection>();

  tellChannel<Event extends keyof ChatHubEvents>(
    channelId: string,
    event: Event,
    ...args: ChatHubEvents[Event]
  ) {
    for (const { joinedChannels, tell } of this.connections) {
      if (joinedChannels.has(channelId)) tell(event, ...args);
    }
  }
}
