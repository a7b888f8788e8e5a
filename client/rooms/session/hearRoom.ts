/*
 * Pairs the names of room events with models of their content, and has `validContent` check what
 * arrives under a name against them. `hearRoom` is the way for other code to subscribe with this
 * check in place.
 */
import type { LoungeHubEvents } from '#contract/loungeHub.ts';
import { type EventModels, eventsOf, validContent } from '#core/hub/hearEvents.ts';

/**
 * Used for `AvatarChanged` and, in a list, for `RoomLayout`, so a change here affects the check of
 * both events. `MESSAGE` and `TABLE` are shared between a single event and a list in the same way.
 */
const AVATAR = { connectionId: '', userId: '', x: 0, z: 0, heading: 0 } as const;
const MESSAGE = { id: 0, userId: '', content: '', sentAt: 'time' } as const;
const VIDEO = {
  state: { videoId: '?', position: 0, updatedAt: 'time', revision: 0 },
  serverTime: 'time',
} as const;
const MOVES = [{ index: 0, seat: 0 }] as const;
const TABLE = {
  tableId: 0,
  revision: 0,
  serverTime: 'time',
  players: 0,
  playerSeats: { '?': [0] },
  moves: { '?': MOVES },
} as const;

const MODELS: EventModels<LoungeHubEvents> = {
  RoomLayout: [AVATAR],
  AvatarChanged: AVATAR,
  RoomEmote: { connectionId: '' },
  RoomReaction: { connectionId: '', emoji: '' },
  PetAction: { connectionId: '' },
  PetTrick: { connectionId: '' },
  PetFollow: { connectionId: '', userId: '?' },
  RoomChat: MESSAGE,
  RoomChatHistory: [MESSAGE],
  RoomVideo: VIDEO,
  RoomQueue: [{ videoId: '', addedBy: '', voterIds: [''] }],
  RoomTables: [TABLE],
  TableChanged: TABLE,
  TableMoved: { tableId: 0, index: 0, seat: 0, serverTime: 'time' },
  DoorsChanged: [0],
  DenEffect: { index: 0 },
  DenChanged: { wall: '', floor: '', items: [{ x: 0, z: 0, rot: 0 }] },
};

/** Hears these events of a room. Gives the function that ends it. */
export const hearRoom = eventsOf<LoungeHubEvents>((name, sent) => validContent(MODELS, name, sent));
