import type { ChatHubEvents } from '#contract/chatHub.ts';
import type { SpotifyActivity } from '#contract/people/presence.ts';
import { Refusal } from '../checks.ts';

type Tell = <Event extends keyof ChatHubEvents>(event: Event, ...args: ChatHubEvents[Event]) => void;

/** One client at `/hubs/chat`, and what it says about its person. It all ends with the connection. */
export type Connection = {
  readonly id: string;
  readonly userId: string;
  readonly onPhone: boolean;
  /** False for people of the demo household, who seem connected but have no client. */
  readonly isLive: boolean;
  readonly tell: Tell;
  /** The channels on this client's screen. */
  readonly joinedChannels: Set<string>;
  isAway: boolean;
  game: string | null;
  /** When that game began. */
  gameSince: number;
  track: SpotifyActivity | null;
  inOwnDen: boolean;
  /** The conversation of the call that this client is in. */
  callId: string | null;
  voiceChannelId: string | null;
  /** Inside the 3D room of that voice channel. */
  inRoom: boolean;
  sharesScreen: boolean;
  /** The people whose screens it watches. */
  readonly watches: Set<string>;
};

export function newConnection(id: string, userId: string, tell: Tell, onPhone = false): Connection {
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
    inOwnDen: false,
    callId: null,
    voiceChannelId: null,
    inRoom: false,
    sharesScreen: false,
    watches: new Set(),
  };
}

/** Who is connected, and how to reach them. A person may be connected several times. */
export class Hub {
  readonly connections = new Set<Connection>();
  /** Connection id → user id, of all connections there ever were. */
  readonly #owners = new Map<string, string>();

  add(connection: Connection) {
    this.connections.add(connection);
    this.#owners.set(connection.id, connection.userId);
  }

  /** Refuses a connection that says it takes the place of somebody else's. */
  checkResumes({ userId }: Connection, previousId: string) {
    if (this.#owners.get(previousId) !== userId) throw new Refusal(403, 'That was not your connection.');
  }

  tellPeople<Event extends keyof ChatHubEvents>(
    userIds: Iterable<string>,
    event: Event,
    ...args: ChatHubEvents[Event]
  ) {
    const wanted = new Set(userIds);
    for (const { userId, tell } of this.connections) {
      if (wanted.has(userId)) tell(event, ...args);
    }
  }

  tellEveryone<Event extends keyof ChatHubEvents>(event: Event, ...args: ChatHubEvents[Event]) {
    for (const { tell } of this.connections) tell(event, ...args);
  }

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
