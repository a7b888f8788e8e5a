/*
 * Handles what people do with their avatars in a room: entering, moving, sitting, emotes,
 * reactions, pets and being asked to leave. Each connection has a visit that holds its room and
 * avatar, and the methods work on the caller's own visit, so a client never names the room it acts
 * in once it has joined. Lasting changes replace the avatar through changeAvatar, while short
 * effects such as emotes are only passed on to the room. In a den, the room id equals the user id
 * of its owner.
 */
import type { LoungeHubEvents, RoomAvatar } from '#contract/loungeHub.ts';
import { EMOTES } from '#rules/appearance/emotes.ts';
import { type Check, flag, number, oneOf, orNull, text } from '#rules/checks.ts';
import { LARGEST_FLOOR } from '#rules/rooms/floor.ts';
import { Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import { endDenVisit } from '../dens/entry.ts';
import { emojiCheck } from '../messages/reactions.ts';
import { getFloorPlan } from './floorPlan.ts';
import { handleSeatChange } from './gameTables.ts';
import { getVisit, type RoomCaller, requirePermissionInRoom, roomMethod } from './methods.ts';
import { joinRoom, removeFromRoom } from './people.ts';

/** Changes the caller's avatar and sends it to everyone else in the room. The caller gets it as the method's result. */
function changeAvatar(caller: RoomCaller, change: Partial<RoomAvatar>): RoomAvatar {
  const { database, connection } = caller;
  const visit = getVisit(caller);
  // Builds a new object instead of editing the old one. MoveAt relies on this to compare the seat
  // before and after a move.
  visit.avatar = { ...visit.avatar, ...change };
  for (const other of database.lounge.getPeople(visit.room.id)) {
    // Compares connections, not user ids, so another connection of the same person in this room
    // still gets the change.
    if (other !== connection) other.send('AvatarChanged', visit.avatar);
  }
  return visit.avatar;
}

/** Updates a person's appearance in the room they are in. */
export function showCharacter(database: Database, userId: string) {
  for (const { userId: id, visit } of database.lounge.connections) {
    // Skips connections that are not in a room. The loop goes on after a match, so each connection
    // of this person is updated.
    if (id !== userId || !visit) continue;
    visit.avatar = { ...visit.avatar, appearance: database.accounts.get(userId)?.character ?? null };
    database.lounge.sendToRoom(visit.room.id, 'AvatarChanged', visit.avatar);
  }
}

function sendToRoom<Event extends keyof LoungeHubEvents>(
  caller: RoomCaller,
  event: Event,
  ...args: LoungeHubEvents[Event]
) {
  caller.database.lounge.sendToRoom(getVisit(caller).room.id, event, ...args);
}

function getOtherVisitor(caller: RoomCaller, userId: string) {
  // The search doesn't leave out the caller, which is why RemoveFromRoom deals with the caller's
  // own id before it gets here.
  const neighbour = caller.database.lounge
    .getPeople(getVisit(caller).room.id)
    .find(person => person.userId === userId);
  if (!neighbour) throw new Refusal(404, "They've already left the room.");
  return neighbour;
}

/**
 * Makes a check for one side of the floor, measured from the middle. If the limit were 10, then
 * -10 and 10 would pass and 10.5 would be refused. The limit is the same for all rooms.
 */
const onFloor =
  (side: keyof typeof LARGEST_FLOOR): Check<number> =>
  (value, name) => {
    const at = number(value, name);
    if (Math.abs(at) > LARGEST_FLOOR[side]) throw new Refusal(400, "You can't stand there.");
    return at;
  };

export const avatarMethods = {
  Join: roomMethod([text()], (caller, channelId) => joinRoom(caller, channelId)),

  JoinDen: roomMethod([text()], (caller, ownerId) => joinRoom(caller, ownerId)),

  MoveAt: roomMethod(
    [onFloor('x'), onFloor('z'), number, orNull(number), number],
    (caller, x, z, heading, seat, sentAt) => {
      const { database, connection } = caller;
      const { room, avatar } = getVisit(caller);
      // Compared with null because 0 is a valid index into the seats.
      if (seat !== null) {
        // The caller's own connection is left out, or someone already sitting could not send
        // another move with the same seat.
        const isTaken = database.lounge
          .getPeople(room.id)
          .some(person => person !== connection && person.visit.avatar.seat === seat);
        // A taken or unknown seat gives null: the avatar stays as it was and nobody is told.
        // Nothing is awaited between this check and the change, so two people can't both get the
        // seat.
        if (isTaken || !getFloorPlan(database, room.id).layout.seats[seat]) return null;
      }
      const moved = changeAvatar(caller, { x, z, heading, seat, sentAt });
      // Here avatar is still the one from before the move. Going from seat 2 to null counts as a
      // change, while turning around on seat 2 does not.
      if (seat !== avatar.seat) handleSeatChange(database, room);
      return moved;
    },
  ),

  SetTablet: roomMethod([flag], (caller, usingTablet) => void changeAvatar(caller, { usingTablet })),

  SetDecorating: roomMethod([flag], (caller, decorating) => {
    // Works only in the caller's own den. Elsewhere the request is ignored without an error.
    if (getVisit(caller).room.id === caller.user.id) changeAvatar(caller, { decorating });
  }),

  Emote: roomMethod([oneOf(...EMOTES.map(({ id }) => id))], (caller, emote) =>
    sendToRoom(caller, 'RoomEmote', { connectionId: caller.connection.id, emote }),
  ),

  React: roomMethod([emojiCheck], (caller, emoji) => {
    requirePermissionInRoom(caller, 'AddReactions');
    sendToRoom(caller, 'RoomReaction', { connectionId: caller.connection.id, emoji });
  }),

  PetAction: roomMethod([text(), oneOf('pet', 'feed')], (caller, userId, kind) =>
    sendToRoom(caller, 'PetAction', { connectionId: getOtherVisitor(caller, userId).id, kind }),
  ),

  PetTrick: roomMethod([oneOf('sit', 'roll', 'spin')], (caller, kind) =>
    sendToRoom(caller, 'PetTrick', { connectionId: caller.connection.id, kind }),
  ),

  PetFollow: roomMethod([orNull(text())], (caller, userId) => {
    // Kept on the visit as well as sent out, so the server still knows the choice after the event.
    // Null clears it.
    getVisit(caller).petFollows = userId;
    sendToRoom(caller, 'PetFollow', { connectionId: caller.connection.id, userId });
  }),

  DenEffect: roomMethod([oneOf('confetti', 'feed'), number], (caller, kind, index) =>
    sendToRoom(caller, 'DenEffect', { kind, index }),
  ),

  RemoveFromRoom: roomMethod([text()], (caller, userId) => {
    const { room } = getVisit(caller);
    if (room.id !== caller.user.id) throw new Refusal(403, 'Only the owner can ask people to leave.');
    // Owners can't remove themselves this way. The call simply does nothing.
    if (userId === caller.user.id) return;
    // Looked up first, so if the visitor has already left, the 404 comes before any visit is
    // ended.
    const visitor = getOtherVisitor(caller, userId);
    endDenVisit(caller.database, room.id, userId);
    removeFromRoom(caller.database, visitor);
  }),
};
