import type {
  LoungeHubEvents,
  RoomAvatar,
  RoomChatMessage,
  RoomVideoState,
  TvQueueItem,
} from '#contract/loungeHub.ts';
import type { TableSnapshot } from '#contract/places/tableGames.ts';
import type { RoomTable } from '#rules/rooms/roomTable.ts';
import { type Client, Hub } from '../hub/hub.ts';

/** One client at `/hubs/lounge`. It is in one room at a time, and in none before it has joined. */
export type Visitor = Client<LoungeHubEvents> & { visit: Visit | null };

export type Visit = {
  readonly room: Room;
  avatar: RoomAvatar;
  /** Whom the visitor's pet goes after, if not them. */
  petFollows: string | null;
};

/** A game table with its game, rebuilt from the moves by the rules that the clients have too. */
export type GameTable = Omit<TableSnapshot, 'serverTime'> & { readonly state: unknown };

type StoredRoomMessage = RoomChatMessage & { readonly seenBy: Set<string> };

/** What the people in one 3D room share. It stays when they leave. */
export type Room = {
  /** The voice channel's, or for a den its owner's. */
  readonly id: string;
  /** Oldest first. */
  readonly messages: StoredRoomMessage[];
  /** Never used again, even if that message is deleted. */
  newestMessageId: number;
  video: RoomVideoState;
  /** In the order in which they were added. */
  queue: readonly (TvQueueItem & { readonly id: string })[];
  /** Null until somebody needs them: then every door with a leaf is closed. */
  closedDoors: ReadonlySet<number> | null;
  tables: readonly GameTable[];
  /** Where each of them stands. */
  tablePlaces: readonly RoomTable[];
  /** Counts the changes to all tables: one that replaces another is newer too. */
  tableRevision: number;
  /** User id → where that person was when they left, and when. */
  readonly lastPlaces: Map<string, { readonly avatar: RoomAvatar; readonly at: number }>;
};

export const newRoom = (id: string): Room => ({
  id,
  messages: [],
  newestMessageId: 0,
  video: { videoId: null, playing: false, position: 0, updatedAt: new Date().toISOString(), revision: 0 },
  queue: [],
  closedDoors: null,
  tables: [],
  tablePlaces: [],
  tableRevision: 0,
  lastPlaces: new Map(),
});

/** The clients at `/hubs/lounge`, and the rooms they share. */
export class RoomHub extends Hub<LoungeHubEvents, Visitor> {
  /** By id. */
  readonly rooms = new Map<string, Room>();

  /** Who is in a room, in the order in which they came. */
  peopleIn(roomId: string): (Visitor & { visit: Visit })[] {
    return [...this.connections].filter(
      (one): one is Visitor & { visit: Visit } => one.visit?.room.id === roomId,
    );
  }

  tellRoom<Event extends keyof LoungeHubEvents>(
    roomId: string,
    event: Event,
    ...args: LoungeHubEvents[Event]
  ) {
    for (const { tell } of this.peopleIn(roomId)) tell(event, ...args);
  }
}
