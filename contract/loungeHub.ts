import type { ReadReceiptEntry } from './chat/messages.ts';
import type { Opaque } from './opaque.ts';
import type { CharacterAppearance } from './people/character.ts';
import type { DenLayout } from './places/denLayout.ts';
import type { GameId, GameMove, GameResult, TableMovedEvent, TableSnapshot } from './places/tableGames.ts';

/** One person in a room. The key is the connection, not the user. */
export type RoomAvatar = {
  readonly connectionId: string;
  readonly userId: string;
  /** Metres on the floor. */
  readonly x: number;
  readonly z: number;
  /** Radians: 0 faces +z, π/2 faces +x. */
  readonly heading: number;
  /** Index into the room's seats; null while standing. */
  readonly seat: number | null;
  /** The mover's own clock in milliseconds: comparable only with other values of the same sender. */
  readonly sentAt: number;
  readonly appearance: CharacterAppearance | null;
  readonly usingTablet: boolean;
  readonly decorating: boolean;
};

export type RoomChatMessage = {
  /** Ascends in the room. */
  readonly id: number;
  readonly userId: string;
  readonly content: string;
  readonly sentAt: string;
};

/** What the room's TV plays. */
export type RoomVideoState = {
  readonly videoId: string | null;
  readonly playing: boolean;
  /** Seconds, true at `updatedAt`. */
  readonly position: number;
  readonly updatedAt: string;
  /** Grows with every change; a state older than the one held is dropped. */
  readonly revision: number;
};

/** `serverTime` is the server's clock at sending: with it the client knows how old the position is. */
export type RoomVideoEnvelope = { readonly state: RoomVideoState; readonly serverTime: string };

export type TvQueueItem = {
  readonly id: Opaque;
  readonly videoId: string;
  /** The user who may remove it. */
  readonly addedBy: string;
  readonly voterIds: readonly string[];
};

export type EmoteId = 'wave' | 'yes' | 'no' | 'jump' | 'crouch' | 'cheer' | 'dance' | 'spin';
export type PetCare = 'feed' | 'pet';
export type PetTrickId = 'sit' | 'roll' | 'spin';
export type DenEffectKind = 'confetti' | 'feed';
export type TableSpeed = 'fast' | 'normal' | 'slow';
export type VideoAction = 'load' | 'play' | 'pause' | 'stop' | 'seek';

/** Indices into the den's interior walls. */
export type ClosedDoors = readonly number[];

/** Everything the client may ask of `/hubs/lounge`, the connection of one open 3D room. */
export type LoungeHubMethods = {
  /** Answers everyone in the room, the caller included. */
  Join(channelId: string): readonly RoomAvatar[];
  JoinDen(ownerId: string): readonly RoomAvatar[];
  /** Answers the caller's avatar as stored. */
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
  /** Fewer than 50 messages mean that the beginning was reached. */
  GetRoomChatHistory(beforeId: number): readonly RoomChatMessage[];
  DeleteRoomChat(id: number): void;
  /** At most 100 ids a call. */
  GetRoomReceipts(ids: readonly number[]): readonly ReadReceiptEntry[];
  MarkRoomMessagesSeen(ids: readonly number[]): void;
  GetVideo(): RoomVideoEnvelope | null;
  /** `seconds` is the start of a loaded video, and the way to go when seeking: −10 or 10. */
  ControlVideo(action: VideoAction, videoId: string | null, seconds: number): void;
  QueueAdd(videoId: string): void;
  QueueAddMany(videoIds: readonly string[]): void;
  /** Votes, or takes the vote back. */
  QueueVote(id: Opaque): void;
  QueueRemove(id: Opaque): void;
  /** With the revision of the video that ended, so that only the first report counts; null when a person asks. */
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

/** Everything `/hubs/lounge` tells the client. After a join come the chat, TV, queue, tables and doors. */
export type LoungeHubEvents = {
  /** The whole room, replacing what is held. */
  RoomLayout: [avatars: readonly RoomAvatar[]];
  AvatarChanged: [avatar: RoomAvatar];
  AvatarLeft: [connectionId: string];
  RoomEmote: [event: { readonly connectionId: string; readonly emote: EmoteId }];
  RoomReaction: [event: { readonly connectionId: string; readonly emoji: string }];
  /** Someone treated the pet of this avatar. */
  PetAction: [event: { readonly connectionId: string; readonly kind: PetCare }];
  PetTrick: [event: { readonly connectionId: string; readonly kind: PetTrickId }];
  PetFollow: [event: { readonly connectionId: string; readonly userId: string | null }];
  RoomChat: [message: RoomChatMessage];
  RoomChatHistory: [page: readonly RoomChatMessage[]];
  RoomChatDeleted: [id: number];
  RoomVideo: [video: RoomVideoEnvelope];
  RoomQueue: [items: readonly TvQueueItem[]];
  /** Tables missing from the list are gone. */
  RoomTables: [tables: readonly TableSnapshot[]];
  TableChanged: [table: TableSnapshot];
  TableMoved: [event: TableMovedEvent];
  DoorsChanged: [doors: ClosedDoors];
  /** Either of these closes the room. */
  LoungeSessionEnded: [];
  LoungeSessionReplaced: [];
  DenEffect: [effect: { readonly kind: DenEffectKind; readonly index: number }];
  DenChanged: [layout: DenLayout];
  /** These lists changed: load them again where they are shown. */
  MemoriesChanged: [];
  NotesChanged: [];
  DenTracksChanged: [];
};
