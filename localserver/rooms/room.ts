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

/** One client at `/hubs/lounge`. It can be in one room at a time, and starts in none. */
export type Visitor = Client<LoungeHubEvents> & { visit: Visit | null };

export type Visit = {
  readonly room: Room;
  avatar: RoomAvatar;
  /** The person whom the visitor's pet follows, if it isn't the visitor. */
  petFollows: string | null;
};

/** A game table and its game. The state is calculated from the moves, with the same rules that clients use. */
export type GameTable = Omit<TableSnapshot, 'serverTime'> & { readonly state: unknown };

type StoredRoomMessage = RoomChatMessage & { readonly seenBy: Set<string> };

/** The shared state of one 3D room. It is kept when everyone leaves. */
export type Room = {
  /** Id of the voice channel, or of the den's owner. */
  readonly id: string;
  /** Oldest first. */
  readonly messages: StoredRoomMessage[];
  /** Ids are never used again, even if their message is deleted. */
  newestMessageId: number;
  video: RoomVideoState;
  /** In the order they were added. */
  queue: readonly (TvQueueItem & { readonly id: string })[];
  /** Null if no door was opened yet, so all of them are closed. */
  closedDoors: ReadonlySet<number> | null;
  tables: readonly GameTable[];
  tablePlaces: readonly RoomTable[];
  /** Increases with every change to any table, so that a table always has a higher revision than the one it replaces. */
  tableRevision: number;
  /** User id → where that person was when they left, and when. */
  readonly lastPlaces: Map<string, { readonly avatar: RoomAvatar; readonly at: number }>;
};

export const createRoom = (id: string): Room => ({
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
  readonly rooms = new Map<string, Room>();

  /** Returns the people in a room, in the order they connected. */
  getPeople(roomId: string): (Visitor & { visit: Visit })[] {
    return [...this.connections].filter(
      (one): one is Visitor & { visit: Visit } => one.visit?.room.id === roomId,
    );
  }

  sendToRoom<Event extends keyof LoungeHubEvents>(
    roomId: string,
    event: Event,
    ...args: LoungeHubEvents[Event]
  ) {
    for (const { send } of this.getPeople(roomId)) send(event, ...args);
  }
}
