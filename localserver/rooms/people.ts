import type { RoomAvatar } from '#contract/loungeHub.ts';
import { findFreeEntrySpot, isSpotFree } from '#rules/rooms/entrySpots.ts';
import { Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import { checkDenAccess } from '../dens/entry.ts';
import { countVisit } from '../dens/visits.ts';
import type { Account } from '../people/accounts.ts';
import { getAccount } from '../people/directory.ts';
import { sendDenPresence, sendLoungePresence } from '../people/presence.ts';
import { getChannelFor } from '../places/membership.ts';
import { chatPage } from './chat.ts';
import { getClosedDoors } from './doors.ts';
import { getFloorPlan } from './floorPlan.ts';
import { getSnapshot, handleSeatChange, setTables } from './gameTables.ts';
import type { RoomCaller } from './methods.ts';
import { createRoom, type Room, type Visitor } from './room.ts';
import { getVideo } from './television.ts';

/** People who return within this time get their old position back. Network outages can last for minutes. */
const PLACE_KEPT_MS = 600_000;

export function checkAccess(database: Database, user: Account, roomId: string) {
  if (database.accounts.has(roomId)) {
    checkDenAccess(database, roomId, user);
    return;
  }
  const { channel } = getChannelFor(database, user, roomId, 'Connect');
  if (channel.type !== 'Voice' || channel.roomTheme === 'None')
    throw new Refusal(404, 'This channel has no 3D room.');
}

function getOrCreateRoom(database: Database, roomId: string): Room {
  const existing = database.lounge.rooms.get(roomId);
  if (existing) return existing;
  const room = createRoom(roomId);
  database.lounge.rooms.set(roomId, room);
  setTables(database, room);
  return room;
}

const getAvatars = (database: Database, roomId: string): readonly RoomAvatar[] =>
  database.lounge.getPeople(roomId).map(({ visit }) => visit.avatar);

/**
 * Returns the avatar of someone who comes in: at their last position if they left recently and it is still
 * free, or at the entrance.
 */
function placeNewcomer(database: Database, room: Room, { id: connectionId, userId }: Visitor): RoomAvatar {
  const others = getAvatars(database, room.id);
  const spot = findFreeEntrySpot(getFloorPlan(database, room.id).entrySpots, others);
  const last = room.lastPlaces.get(userId);
  const isKept = last !== undefined && last.at + PLACE_KEPT_MS > Date.now();
  const isFree = ({ seat, ...place }: RoomAvatar) =>
    seat === null ? isSpotFree(place, others) : !others.some(other => other.seat === seat);
  const { x, z, heading, seat } = isKept && isFree(last.avatar) ? last.avatar : { ...spot, seat: null };
  const { character: appearance } = getAccount(database, userId);
  const place = { x, z, heading, seat, sentAt: 0 };
  return { connectionId, userId, ...place, appearance, usingTablet: false, decorating: false };
}

function sendPresence(database: Database, roomId: string, leaverId?: string) {
  if (database.accounts.has(roomId)) sendDenPresence(database, roomId);
  else sendLoungePresence(database, roomId, leaverId);
}

/** Removes a client from its room and notifies everyone who is left. */
export function leaveRoom(database: Database, visitor: Visitor) {
  if (!visitor.visit) return;
  const { room, avatar } = visitor.visit;
  visitor.visit = null;
  room.lastPlaces.set(visitor.userId, { avatar, at: Date.now() });
  database.lounge.sendToRoom(room.id, 'AvatarLeft', visitor.id);
  handleSeatChange(database, room);
  sendPresence(database, room.id, visitor.userId);
}

/** Removes someone from a room and closes it on their screen. */
export function removeFromRoom(database: Database, visitor: Visitor) {
  visitor.send('LoungeSessionEnded');
  leaveRoom(database, visitor);
}

/** Adds a client to a room and sends it the room's shared state. */
export function enterRoom(database: Database, visitor: Visitor, roomId: string) {
  const room = getOrCreateRoom(database, roomId);
  const avatar = placeNewcomer(database, room, visitor);
  database.lounge.sendToRoom(roomId, 'AvatarChanged', avatar);
  for (const { id: connectionId, visit } of database.lounge.getPeople(roomId)) {
    const { petFollows: userId } = visit;
    if (userId) visitor.send('PetFollow', { connectionId, userId });
  }
  visitor.visit = { room, avatar, petFollows: null };

  visitor.send('RoomChatHistory', chatPage(room));
  visitor.send('RoomVideo', getVideo(room));
  visitor.send('RoomQueue', room.queue);
  if (database.accounts.has(roomId)) {
    visitor.send('DoorsChanged', getClosedDoors(database, room));
    countVisit(database, roomId, visitor.userId);
  }
  handleSeatChange(database, room);
  visitor.send('RoomTables', room.tables.map(getSnapshot));
  sendPresence(database, roomId);
}

/** A person can only be in one room at a time, with one client. Returns everyone in the room, including the newcomer. */
export function joinRoom({ database, user, connection }: RoomCaller, roomId: string): readonly RoomAvatar[] {
  checkAccess(database, user, roomId);
  for (const other of database.lounge.connections) {
    if (other.userId !== user.id) continue;
    if (other !== connection && other.visit) other.send('LoungeSessionReplaced');
    leaveRoom(database, other);
  }
  enterRoom(database, connection, roomId);
  return getAvatars(database, roomId);
}

/** Removes people who are no longer allowed in their room, or whose room no longer exists. */
export function endLostVisits(database: Database) {
  for (const visitor of database.lounge.connections) {
    if (!visitor.visit) continue;
    try {
      checkAccess(database, getAccount(database, visitor.userId), visitor.visit.room.id);
    } catch (failure) {
      if (!(failure instanceof Refusal)) throw failure;
      removeFromRoom(database, visitor);
    }
  }
}
