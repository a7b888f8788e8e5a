import { Refusal } from '../checks.ts';
import { type Caller, methodOf } from '../hub/methods.ts';
import type { Visit, Visitor } from './room.ts';

/** A method of `/hubs/lounge`. */
export const roomMethod = methodOf<Visitor>();

export type RoomCaller = Caller<Visitor>;

/** Where the caller is. Most methods are for people in a room only. */
export function visitOf({ connection }: RoomCaller): Visit {
  if (!connection.visit) throw new Refusal(403, 'You are not in this room any more.');
  return connection.visit;
}
