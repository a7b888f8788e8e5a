import type { ReadReceiptEntry } from './chat/messages.ts';
import type { Opaque } from './opaque.ts';
import type { CharacterAppearance } from './people/character.ts';
import type { DenLayout } from './places/denLayout.ts';
import type { GameId, GameMove, GameResult, TableMovedEvent, TableSnapshot } from './places/tableGames.ts';

/** One person in a room, identified by their connection and not by their user id. */
export type RoomAvatar = {
  readonly connectionId: string;
  readonly userId: string;
  /** Position on the floor, in metres. */
  readonly x: number;
  readonly z: number;
  /** In radians. 0 faces +z, π/2 faces +x. */
  readonly heading: number;
  /** Index of the seat in the room. Null while standing. */
  readonly seat: number | null;
  /** Milliseconds on the sender's own clock. Only compare them with other values from the same sender. */
  readonly sentAt: number;
  readonly appearance: CharacterAppearance | null;
  readonly usingTablet: boolean;
  readonly decorating: boolean;
};

export type RoomChatMessage = {
  /** Increases with every message in the room. */
  readonly id: number;
  readonly userId: string;
  readonly content: string;
  readonly sentAt: string;
};

export type RoomVideoState = {
  readonly videoId: string | null;
  readonly playing: boolean;
  /** In seconds, at the time `updatedAt`. */
  readonly position: number;
  readonly updatedAt: string;
  /** Increases with every change. Ignore states that are older than the current one. */
  readonly revision: number;
};

/** `serverTime` is the server's time when it sent the state. The client needs it to calculate how old the position is. */
export type RoomVideoEnvelope = { readonly state: RoomVideoState; readonly serverTime: string };

export type TvQueueItem = {
  readonly id: Opaque;
  readonly videoId: string;
  /** Id of the user who added the video. Only they can remove it. */
  readonly addedBy: string;
  readonly voterIds: readonly string[];
};

export type EmoteId = 'wave' | 'yes' | 'no' | 'jump' | 'crouch' | 'cheer' | 'dance' | 'spin';
export type PetCare = 'feed' | 'pet';
export type PetTrickId = 'sit' | 'roll' | 'spin';
export type DenEffectKind = 'confetti' | 'feed';
export type TableSpeed = 'fast' | 'normal' | 'slow';
export type VideoAction = 'load' | 'play' | 'pause' | 'stop' | 'seek';

/** The closed doors, as indexes in the den's list of interior walls. */
export type ClosedDoors = readonly number[];

/** All methods of `/hubs/lounge`, which is the connection for one open 3D room. */
export type LoungeHubMethods = {
  /** Returns everyone in the room, including the caller. */
  Join(channelId: string): readonly RoomAvatar[];
  JoinDen(ownerId: string): readonly RoomAvatar[];
  /** Returns the caller's avatar as the server saved it, or null if it refused the position. */
  MoveAt(x: number, z: number, heading: number, seat: number | null, time: number): RoomAvatar | null;
  SetTablet(using: boolean): void;
  SetDecorating(on: boolean): void;
  Emote(emote: EmoteId): void;
  React(emoji: string): void;
  PetAction(targetUserId: string, kind: PetCare): void;
  PetTrick(kind: PetTrickId): void;
  /** Null calls the pet back. */
  PetFollow(userId: string | null): void;
  SendChat(text: string): void;
  /** Returns up to 50 messages. If there are fewer, the client has reached the beginning. */
  GetRoomChatHistory(beforeId: number): readonly RoomChatMessage[];
  DeleteRoomChat(id: number): void;
  /** At most 100 ids per call. */
  GetRoomReceipts(ids: readonly number[]): readonly ReadReceiptEntry[];
  MarkRoomMessagesSeen(ids: readonly number[]): void;
  GetVideo(): RoomVideoEnvelope | null;
  /** `seconds` is the start position for `load`. For `seek`, it is the distance to jump: −10 or 10. */
  ControlVideo(action: VideoAction, videoId: string | null, seconds: number): void;
  QueueAdd(videoId: string): void;
  QueueAddMany(videoIds: readonly string[]): void;
  /** Adds or removes the user's vote. */
  QueueVote(id: Opaque): void;
  QueueRemove(id: Opaque): void;
  /**
   * Pass the revision of the video that ended, so that only the first report counts. Pass null if a person skips the video.
   */
  QueueNext(expectedRevision: number | null): void;
  RemoveFromRoom(userId: string): void;
  SetDoor(wallIndex: number, closed: boolean): ClosedDoors;
  Doors(): ClosedDoors;
  DenEffect(kind: DenEffectKind, itemIndex: number): void;
  GetTables(): readonly TableSnapshot[] | null;
  SetupTable(tableId: number, game: GameId, speed: TableSpeed, ranked: boolean): TableSnapshot | null;
  CloseTable(tableId: number): void;
  TableResign(tableId: number): void;
  /** `applied` is the index of the overdue move. */
  TableTimeout(tableId: number, applied: number): void;
  TableMove(
    tableId: number,
    expectedIndex: number,
    move: GameMove,
    nextSeat: number | null,
    outcome: GameResult | null,
  ): void;
};

/**
 * All events that `/hubs/lounge` sends to the client. After joining, the client gets the chat, TV, queue, tables and doors.
 */
export type LoungeHubEvents = {
  /** All avatars in the room. They replace the ones that the client has. */
  RoomLayout: [avatars: readonly RoomAvatar[]];
  AvatarChanged: [avatar: RoomAvatar];
  AvatarLeft: [connectionId: string];
  RoomEmote: [event: { readonly connectionId: string; readonly emote: EmoteId }];
  RoomReaction: [event: { readonly connectionId: string; readonly emoji: string }];
  /** Someone petted or fed the pet of this avatar. */
  PetAction: [event: { readonly connectionId: string; readonly kind: PetCare }];
  PetTrick: [event: { readonly connectionId: string; readonly kind: PetTrickId }];
  PetFollow: [event: { readonly connectionId: string; readonly userId: string | null }];
  RoomChat: [message: RoomChatMessage];
  RoomChatHistory: [page: readonly RoomChatMessage[]];
  RoomChatDeleted: [id: number];
  RoomVideo: [video: RoomVideoEnvelope];
  RoomQueue: [items: readonly TvQueueItem[]];
  /** Tables that are missing from the list no longer exist. */
  RoomTables: [tables: readonly TableSnapshot[]];
  TableChanged: [table: TableSnapshot];
  TableMoved: [event: TableMovedEvent];
  DoorsChanged: [doors: ClosedDoors];
  /**
   * After either of these events, the client is no longer in the room. `Replaced` means that the user
   * entered a room elsewhere.
   */
  LoungeSessionEnded: [];
  LoungeSessionReplaced: [];
  DenEffect: [effect: { readonly kind: DenEffectKind; readonly index: number }];
  DenChanged: [layout: DenLayout];
  /** Both events mean that a list changed. Load it again if it is open. */
  MemoriesChanged: [];
  NotesChanged: [];
  DenTracksChanged: [];
};
