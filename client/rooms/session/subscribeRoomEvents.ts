/*
 * Describes the content expected of each room event and builds the subscriber that checks it. When
 * an event comes in, its name and content go to `validateContent` together with `MODELS`. Shapes
 * used by several events are constants, so a list and a single change, such as `RoomLayout` and
 * `AvatarChanged`, can't drift apart.
 */
import type { LoungeHubEvents } from '#contract/loungeHub.ts';
import { optional } from '#contract/model.ts';
import { createEventSubscriber, type EventModels, validateContent } from '#core/hub/eventSubscriber.ts';

/**
 * `as const` keeps words such as 'number' as literal types; without it they would widen to
 * `string`.
 */
const AVATAR = { connectionId: 'text', userId: 'text', x: 'number', z: 'number', heading: 'number' } as const;
const MESSAGE = { id: 'number', userId: 'text', content: 'text', sentAt: 'time' } as const;
const VIDEO = {
  state: { videoId: 'text or null', position: 'number', updatedAt: 'time', revision: 'number' },
  serverTime: 'time',
} as const;
/**
 * An array with one entry describes a list whose items have that shape.
 */
const MOVES = [{ index: 'number', seat: 'number' }] as const;
const TABLE = {
  tableId: 'number',
  revision: 'number',
  serverTime: 'time',
  players: 'number',
  playerSeats: optional(['number']),
  moves: optional(MOVES),
} as const;

/**
 * The type ties the models to the hub's events, so a change to `LoungeHubEvents` has to be
 * followed here.
 */
const MODELS: EventModels<LoungeHubEvents> = {
  RoomLayout: [AVATAR],
  AvatarChanged: AVATAR,
  RoomEmote: { connectionId: 'text' },
  RoomReaction: { connectionId: 'text', emoji: 'text' },
  PetAction: { connectionId: 'text' },
  PetTrick: { connectionId: 'text' },
  PetFollow: { connectionId: 'text', userId: 'text or null' },
  RoomChat: MESSAGE,
  RoomChatHistory: [MESSAGE],
  RoomVideo: VIDEO,
  RoomQueue: [{ videoId: 'text', addedBy: 'text', voterIds: ['text'] }],
  RoomTables: [TABLE],
  TableChanged: TABLE,
  TableMoved: { tableId: 'number', index: 'number', seat: 'number', serverTime: 'time' },
  DoorsChanged: ['number'],
  DenEffect: { index: 'number' },
  DenChanged: { wall: 'text', floor: 'text', items: [{ x: 'number', z: 'number', rot: 'number' }] },
};

/** Subscribes to events of a room. Returns a function that unsubscribes. */
export const subscribeRoomEvents = createEventSubscriber<LoungeHubEvents>((name, sent) =>
  validateContent(MODELS, name, sent),
);
