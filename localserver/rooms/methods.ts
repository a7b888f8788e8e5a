import type { PermissionName } from '#contract/places/roles.ts';
import { Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import { type Caller, methodOf } from '../hub/methods.ts';
import type { Account } from '../people/accounts.ts';
import { demand, findChannel } from '../places/membership.ts';
import type { Visit, Visitor } from './room.ts';

/** A method of `/hubs/lounge`. */
export const roomMethod = methodOf<Visitor>();

export type RoomCaller = Caller<Visitor>;

/** Where the caller is. Most methods are for people in a room only. */
export function visitOf({ connection }: RoomCaller): Visit {
  if (!connection.visit) throw new Refusal(403, "You're no longer in this room.");
  return connection.visit;
}

/** In the room of a channel people may do what they may do in the channel. Dens have no roles. */
export function demandInRoom(caller: RoomCaller, permission: PermissionName) {
  demandFor(caller.database, caller.user, visitOf(caller).room.id, permission);
}

/** The same for somebody who may not be in that room. */
export function demandFor(database: Database, user: Account, roomId: string, permission: PermissionName) {
  const server = findChannel(database, roomId)?.server;
  if (server) demand(server, user, permission);
}
