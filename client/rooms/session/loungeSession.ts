import type {
  EmoteId,
  LoungeHubEvents,
  LoungeHubMethods,
  PetCare,
  PetTrickId,
  RoomAvatar,
  RoomChatMessage,
  RoomVideoState,
  TableSpeed,
  TvQueueItem,
  VideoAction,
} from '#contract/loungeHub.ts';
import type { Opaque } from '#contract/opaque.ts';
import type { GameId, GameMove } from '#contract/places/tableGames.ts';
import type { TypedHub } from '#contract/typedHub.ts';
import type { TableReplica } from '#rules/tablegames/tableReplica.ts';
import type { MotionSample } from './motion.ts';

export type LoungeHub = TypedHub<LoungeHubMethods, LoungeHubEvents>;

/** The server method for joining a room. Joining a den requires its owner's permission. */
export type JoinMethod = 'Join' | 'JoinDen';

/** Options for `createLoungeSession`. No callback is called after `stop`. */
export type LoungeSessionSetup = {
  /** The id of the voice channel or, for a den, the user id of its owner. */
  readonly channelId: string;
  /** The signed-in user. */
  readonly userId: string;
  readonly joinMethod?: JoinMethod;
  /**
   * Receives the text for the room's status line. An empty text clears it. `isLasting` is true if the text stays
   * valid until the next one.
   */
  status(text: string, isLasting?: boolean): void;
  /** Called when `avatars` has changed, with the number of people in the room. */
  count(people: number): void;
  /** Called when the server has ended this session. Close the room. */
  exit(): void;
  videoChanged?(video: RoomVideo | null): void;
  queueChanged?(items: readonly TvQueueItem[]): void;
  chatChanged?(messages: readonly RoomChatMessage[]): void;
  onNewChat?(message: RoomChatMessage): void;
};

/**
 * Something that is shown for a short time. `expiresAt` is a time of the page's monotonic clock. Each entry has a new `id`,
 * so that it is played only once.
 */
type Temporary = { readonly id: number; readonly expiresAt: number };
export type ActiveEmote = Temporary & { readonly connectionId: string; readonly emote: EmoteId };
export type ActiveReaction = Temporary & { readonly connectionId: string; readonly emoji: string };
export type ActiveTreat = Temporary & { readonly emoji: string };
export type ActiveTrick = { readonly id: number; readonly kind: PetTrickId };

/** `position` is the position in the video at the time `receivedAt` on the page's monotonic clock. */
export type RoomVideo = RoomVideoState & { readonly receivedAt: number };

export type AvatarPosition = Pick<RoomAvatar, 'x' | 'z' | 'heading' | 'seat'>;

type ByConnection<Value> = ReadonlyMap<string, Value>;

/** The people in the room and what they are doing. The maps change in place, because the frame loop reads them. */
export type RoomPeople = {
  readonly avatars: ByConnection<RoomAvatar>;
  /** The user's own avatar, while this connection is in the room. */
  readonly self: RoomAvatar | undefined;
  /**
   * The latest positions of each person. `createPlayback` returns the time to draw, and `sampleMotion`
   * the position at that time.
   */
  readonly motion: ByConnection<readonly MotionSample[]>;
  /**
   * Interpolation delay in milliseconds: how long to wait before drawing a sample, so that the next one has arrived.
   * Missing until the person has reported a position.
   */
  readonly motionDelays: ByConnection<number>;
  readonly emotes: ByConnection<ActiveEmote>;
  readonly reactions: ByConnection<ActiveReaction>;
  /** The last treat given to each pet. */
  readonly petFx: ByConnection<ActiveTreat>;
  readonly petTricks: ByConnection<ActiveTrick>;
  /** The user that each pet follows; null for its owner. */
  readonly petFollows: ByConnection<string | null>;
  /** Increases whenever the server sends everyone's positions. The scene must then read the user's own position again. */
  readonly layoutVersion: number;

  /**
   * Call this on every frame. Sends at most ten positions per second, and one per second at rest. Returns the user's avatar
   * as the server has it, null if the request failed or was refused, and undefined if nothing was sent or the room has
   * changed in the meantime. `now` is the time of the frame, which lets other people see evenly spaced steps.
   */
  move(place: AvatarPosition, now?: number): Promise<RoomAvatar | null | undefined>;

  // The following commands never reject. Errors appear in the status line.
  setTablet(on: boolean): Promise<void>;
  setDecorating(on: boolean): Promise<void>;
  emote(emote: EmoteId): Promise<void>;
  react(emoji: string): Promise<void>;
  petAction(targetUserId: string, kind: PetCare): Promise<void>;
  petTrick(kind: PetTrickId): Promise<void>;
  /** Pass null to make the pet follow its owner again. */
  petFollow(userId: string | null): Promise<void>;
  removeFromRoom(userId: string): Promise<void>;
};

/** The chat of the room. Its commands reject with an error message for the user. */
export type RoomChat = {
  /** Oldest first. */
  readonly messages: readonly RoomChatMessage[];
  /** True if there are no older messages to load. */
  readonly chatHistoryComplete: boolean;
  /** If the connection breaks, waits for the next join, and rejects only if the message has not arrived. */
  sendChat(text: string): Promise<void>;
  deleteChat(id: number): Promise<void>;
  /** Returns the number of messages that were loaded. */
  loadOlderChat(): Promise<number>;
};

/** The TV of the room. Its commands reject with an error message for the user. */
export type RoomTelevision = {
  readonly video: RoomVideo | null;
  /** Never rejects. */
  syncVideo(): Promise<void>;
  controlVideo(action: VideoAction, videoId?: string | null, seconds?: number): Promise<void>;
  queueAdd(videoId: string): Promise<void>;
  queueAddMany(videoIds: readonly string[]): Promise<void>;
  queueVote(id: Opaque): Promise<void>;
  queueRemove(id: Opaque): Promise<void>;
  /** Plays the next film. Pass the revision of the current one if it has ended, because every page reports that. */
  queueNext(endedRevision?: number | null): Promise<void>;
};

/** The doors of a den. The commands never reject. */
export type RoomDoors = {
  /** The indexes of walls with closed doors. Undefined in rooms without doors, and until the server has sent them. */
  readonly doors: ReadonlySet<number> | undefined;
  /** Increases whenever a list of doors arrives. */
  readonly doorsVersion: number;
  setDoor(wallIndex: number, closed: boolean): Promise<void>;
};

/** The game tables of the room. Their commands reject with an error message for the user. */
export type RoomTables = {
  readonly tables: ReadonlyMap<number, TableReplica>;
  /** Milliseconds to add to `performance.now()` to get the server's time. */
  readonly clockOffset: number;
  onTables: () => void;
  /** Never rejects. */
  resyncTables(): Promise<void>;
  setupTable(tableId: number, game: GameId, speed: TableSpeed, ranked: boolean): Promise<void>;
  closeTable(tableId: number): Promise<void>;
  resign(tableId: number): Promise<void>;
  timeout(tableId: number, applied: number): Promise<void>;
  tableMove(tableId: number, move: GameMove): Promise<void>;
};

/** The connection to an open room. Contains everything that the people in it share, and the user's actions. */
export type LoungeSession = RoomPeople &
  RoomChat &
  RoomTelevision &
  RoomDoors &
  RoomTables & {
    readonly channelId: string;
    readonly userId: string;
    readonly joinMethod: JoinMethod;
    /** Subscribe to its events with `subscribeRoomEvents` before calling `start`. */
    readonly connection: LoungeHub;
    /**
     * Calls back after every join, including reconnects, to reload data about the room that is stored outside this session.
     * Returns a function that unsubscribes.
     */
    subscribeJoined(callback: () => void): () => void;
    /**
     * Connects and joins. Rejects with an error message for the user. After a successful start, the
     * session reconnects by itself.
     */
    start(): Promise<void>;
    stop(): Promise<void>;
  };
