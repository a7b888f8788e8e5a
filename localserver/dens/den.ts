import { defaultDen } from '#rules/den/presets.ts';
import type { Database } from '../database.ts';
import type { Account } from '../people/accounts.ts';
import { getAccount } from '../people/directory.ts';
import { checkDenAccess } from './entry.ts';
import type { StoredDen } from './stored.ts';

/** Returns a person's den. Creates the default one if they have none yet. */
export function getDen({ dens }: Database, ownerId: string): StoredDen {
  const existing = dens.get(ownerId);
  if (existing) return existing;
  const den: StoredDen = {
    layout: defaultDen(),
    loosePins: [],
    photographers: new Map(),
    notes: [],
    tracks: [],
    likedBy: new Set(),
    visits: 0,
  };
  dens.set(ownerId, den);
  return den;
}

/** Returns the den if this person owns it or was let in. */
export function getDenFor(database: Database, user: Account, ownerId: string): StoredDen {
  const owner = getAccount(database, ownerId);
  checkDenAccess(database, owner.id, user);
  return getDen(database, owner.id);
}
