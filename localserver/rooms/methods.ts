import type { PermissionName } from '#contract/places/roles.ts';
import { Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import { type Caller, methodOf } from '../hub/methods.ts';
import type { Account } from '../people/accounts.ts';
import { findChannel, requirePermission } from '../places/membership.ts';
import type { Visit, Visitor } from './room.ts';

/** Defines a method of `/hubs/lounge`. */
export const roomMethod = methodOf<Visitor>();

export type RoomCaller = Caller<Visitor>;

/** Returns the caller's visit. Most methods only work for people in a room. */
export function getVisit({ connection }: RoomCaller): Visit {
  if (!connection.visit) throw new Refusal(403, "You're no longer in this room.");
  return connection.visit;
}

/** People have the same permissions in a channel's room as in the channel. Dens have no roles, so everything is allowed. */
export function requirePermissionInRoom(caller: RoomCaller, permission: PermissionName) {
  requirePermissionFor(caller.database, caller.user, getVisit(caller).room.id, permission);
}

/** Like `requirePermissionInRoom`, but also for people who aren't in the room. */
export function requirePermissionFor(
  database: Database,
  user: Account,
  roomId: string,
  permission: PermissionName,
) {
  const server = findChannel(database, roomId)?.server;
  if (server) requirePermission(server, user, permission);
}
