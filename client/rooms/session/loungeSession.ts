import type {
  EmoteId,
  LoungeHubEvents,
  LoungeHubMethods,
  PetCare,
  PetTrickId,
  RoomAvatar,
  RoomChatMessage,
  RoomVideoEnvelope,
  RoomVideoState,
  TableSpeed,
  TvQueueItem,
  VideoAction,
} from '#contract/loungeHub.ts';
import type { Opaque } from '#contract/opaque.ts';
import type { GameId, GameMove, TableSnapshot } from '#contract/places/tableGames.ts';
import type { TypedHub } from '#contract/typedHub.ts';
import type { Writing } from '#core/requests/makeOnce.ts';
import type { TableReplica } from '#rules/tablegames/tableReplica.ts';
import type { MotionSample } from './motion.ts';

export type LoungeHub = TypedHub<LoungeHubMethods, LoungeHubEvents>;

/** How the server lets one in: a den asks its owner. */
export type JoinMethod = 'Join' | 'JoinDen';

/** What `createLoungeSession` is given. None of the callbacks is called after `stop`. */
export type LoungeSessionSetup = {
  /** The voice channel, or for a den its owner's user id. */
  readonly channelId: string;
  /** The signed-in user. */
  readonly userId: string;
  readonly joinMethod?: JoinMethod;
  /** The room's status line; an empty text clears it. `isLasting`: it stays true until something else is told. */
  status(text: string, isLasting?: boolean): void;
  /** How many are here. `avatars` has changed. */
  count(people: number): void;
  /** The server ended this session: close the room. */
  exit(): void;
  videoChanged?(video: RoomVideo | null): void;
  chatChanged?(messages: readonly RoomChatMessage[]): void;
  /** Somebody has just said this. */
  onNewChat?(message: RoomChatMessage): void;
};

/** The times here are on the page's monotonic clock. A new `id` tells an entry from the one that was played already. */
type Passing = { readonly id: number; readonly expiresAt: number };
export type ShownEmote = Passing & { readonly connectionId: string; readonly emote: EmoteId };
export type ShownReaction = Passing & { readonly connectionId: string; readonly emoji: string };
export type ShownTreat = Passing & { readonly emoji: string };
export type ShownTrick = { readonly id: number; readonly kind: PetTrickId };

/** Where the video is now: `extrapolatedPosition`. */
export type RoomVideo = RoomVideoState & { readonly receivedAt: number };

/** Where somebody stands or sits. */
export type Place = Pick<RoomAvatar, 'x' | 'z' | 'heading' | 'seat'>;

type ByConnection<Value> = ReadonlyMap<string, Value>;

/** Who is here and what they do. The maps are live: the frame loop reads them as they are. */
export type RoomPeople = {
  readonly avatars: ByConnection<RoomAvatar>;
  /** The own avatar, while this connection is in the room. */
  readonly self: RoomAvatar | undefined;
  /** For `createPlayback`, which tells when to draw them, and `sampleMotion`. */
  readonly motion: ByConnection<readonly MotionSample[]>;
  /** How long after a sample's time to draw it, so that the next one has come by then; absent until somebody reports. */
  readonly motionDelays: ByConnection<number>;
  /** Each sender's clock: add it to get the local one. */
  readonly clockOffsets: ByConnection<number>;
  readonly emotes: ByConnection<ShownEmote>;
  readonly reactions: ByConnection<ShownReaction>;
  /** What somebody's pet was given. */
  readonly petFx: ByConnection<ShownTreat>;
  readonly petTricks: ByConnection<ShownTrick>;
  /** The user whom somebody's pet follows; null for its owner. */
  readonly petFollows: ByConnection<string | null>;
  /** Grows with every whole-room layout: adopt the own avatar again. */
  readonly layoutVersion: number;

  /**
   * Called on every frame; sends what is worth sending. Gives the own avatar as the server has it, null when that
   * failed or was refused, and undefined when nothing was sent or the room changed meanwhile. `now`: the frame's time, so that
   * others see the steps as even as they were made.
   */
  move(place: Place, now?: number): Promise<RoomAvatar | null | undefined>;

  // These never fail: what goes wrong is told by the status line.
  setTablet(on: boolean): Promise<void>;
  setDecorating(on: boolean): Promise<void>;
  emote(emote: EmoteId): Promise<void>;
  react(emoji: string): Promise<void>;
  petAction(targetUserId: string, kind: PetCare): Promise<void>;
  petTrick(kind: PetTrickId): Promise<void>;
  /** Null calls the pet back. */
  petFollow(userId: string | null): Promise<void>;
  removeFromRoom(userId: string): Promise<void>;
};

/** The commands fail with a text for the user. */
export type RoomChat = {
  /** Oldest first. */
  readonly messages: readonly RoomChatMessage[];
  /** There is nothing older to load. */
  readonly chatHistoryComplete: boolean;
  sendChat(text: string): Promise<void>;
  /** What the user has said after that message. Fails until the room has told it. */
  ownChatSince(messageId: number): Promise<readonly RoomChatMessage[]>;
  deleteChat(id: number): Promise<void>;
  /** Gives how many messages came. */
  loadOlderChat(): Promise<number>;
};

/** A film as somebody has it on screen. */
export type ShownVideo = Pick<RoomVideo, 'videoId' | 'revision'>;

/** The commands fail with a text for the user. */
export type RoomTelevision = {
  readonly video: RoomVideo | null;
  onQueue: (items: readonly TvQueueItem[]) => void;
  /** Never fails. */
  syncVideo(): Promise<void>;
  receiveVideo(envelope: RoomVideoEnvelope): void;
  controlVideo(action: VideoAction, videoId?: string | null, seconds?: number): Promise<void>;
  queueAdd(written: Writing, videoId: string): Promise<void>;
  queueAddMany(written: Writing, videoIds: readonly string[]): Promise<void>;
  queueVote(id: Opaque): Promise<void>;
  queueRemove(id: Opaque): Promise<void>;
  /** Plays what comes after this film; where that plays already, nothing is skipped. */
  queueNext(after: ShownVideo): Promise<void>;
  /** Tells the server that a film is over, if need be after the next join. Never fails. */
  videoEnded(video: ShownVideo): Promise<void>;
};

/** A den's doors. The commands never fail. */
export type RoomDoors = {
  /** The walls whose doors are closed; absent until the server has told, and in rooms that have none. */
  readonly doors: ReadonlySet<number> | undefined;
  /** Grows with every list of doors. */
  readonly doorsVersion: number;
  setDoor(wallIndex: number, closed: boolean): Promise<void>;
};

/** The commands fail with a text for the user. */
export type RoomTables = {
  readonly tables: ReadonlyMap<number, TableReplica>;
  /** Milliseconds to add to `performance.now()` for the server's time. */
  readonly clockOffset: number;
  onTables: () => void;
  /** Never fails. */
  resyncTables(): Promise<void>;
  receiveTable(snapshot: TableSnapshot): void;
  setupTable(tableId: number, game: GameId, speed: TableSpeed, ranked: boolean): Promise<void>;
  closeTable(tableId: number): Promise<void>;
  resign(tableId: number): Promise<void>;
  timeout(tableId: number, applied: number): Promise<void>;
  tableMove(tableId: number, move: GameMove): Promise<void>;
};

/** One open room's live link to the server: what everybody in it shares, and what one may do there. It draws nothing. */
export type LoungeSession = RoomPeople &
  RoomChat &
  RoomTelevision &
  RoomDoors &
  RoomTables & {
    readonly channelId: string;
    readonly userId: string;
    readonly joinMethod: JoinMethod;
    /** Add handlers with `hearRoom` before `start`. */
    readonly connection: LoungeHub;
    /**
     * Calls back at every join, also after a lost connection: what is kept of the room outside this session has to be
     * loaded again. Gives the function that ends it.
     */
    hearJoined(callback: () => void): () => void;
    /** Connects and joins. Fails with a text for the user; a connection lost later comes back by itself. */
    start(): Promise<void>;
    stop(): Promise<void>;
  };
