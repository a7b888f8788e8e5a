/*
 * Counts likes and visits of dens and handles the links that invite people to one. The numbers
 * live in the stored den, and whether a visit was counted is noted on its entry in
 * database.denEntries. A link makes two people friends but creates no entry, so it opens no door
 * by itself.
 */
import type { DenStats } from '#contract/places/denStats.ts';
import type { denEndpoints } from '#contract/places/dens.ts';
import { record, text } from '#rules/checks.ts';
import { Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import { type Account, isBlockBetween } from '../people/accounts.ts';
import { getAccount } from '../people/directory.ts';
import { befriend, sendFriendsChanged } from '../people/friends.ts';
import { createToken } from '../people/tokens.ts';
import type { Handlers } from '../web/handlers.ts';
import { getDen, getDenFor } from './den.ts';

/**
 * Seven days, or 604,800,000 milliseconds.
 */
const LINK_LASTS_MS = 7 * 24 * 3_600_000;

/**
 * Checks no access itself, so its callers have to do that first.
 */
function getStats(database: Database, user: Account, ownerId: string): DenStats {
  const { likedBy, visits } = getDen(database, ownerId);
  return { likes: likedBy.size, visits, liked: likedBy.has(user.id) };
}

/** Counts a visit when someone enters a den. A reconnect doesn't count again. */
export function countVisit(database: Database, ownerId: string, visitorId: string) {
  for (const entry of database.denEntries.values()) {
    if (entry.ownerId !== ownerId || entry.visitorId !== visitorId) continue;
    if (entry.status !== 'approved' || entry.isCounted) continue;
    // The mark belongs to the entry, so a visitor who asks again and is let in again adds another
    // visit.
    entry.isCounted = true;
    getDen(database, ownerId).visits += 1;
  }
}

export const visitHandlers = {
  /** Friends can see the likes and visits without being let in. */
  denStats({ database, user, path: { ownerId } }) {
    // Anyone who isn't a friend goes through getDenFor, which is called here just for its check.
    if (!user.friends.has(ownerId)) getDenFor(database, user, ownerId);
    return getStats(database, user, ownerId);
  },

  likeDen({ database, user, path: { ownerId } }) {
    const { likedBy } = getDenFor(database, user, ownerId);
    if (ownerId === user.id) throw new Refusal(400, 'This is your own room.');
    // Switches the like: delete returns true if there was one to take back, and otherwise the like
    // is added. The set keeps it to one per person.
    if (!likedBy.delete(user.id)) likedBy.add(user.id);
    return getStats(database, user, ownerId);
  },

  denInviteLink({ database, user }) {
    const token = createToken();
    database.roomLinks.set(token, { ownerId: user.id, expiresAt: Date.now() + LINK_LASTS_MS });
    return { token };
  },

  /** Makes the user and the den's owner friends. The owner still has to let the user in for each visit. */
  joinRoomLink({ database, user, body }) {
    const link = database.roomLinks.get(body(record({ token: text() })).token);
    // The link isn't removed after use, so several people can join with it until it expires.
    if (!link || link.expiresAt < Date.now()) throw new Refusal(404, 'This room link has expired.');
    const owner = getAccount(database, link.ownerId);
    if (isBlockBetween(owner, user)) throw new Refusal(403, "You can't visit this room.");
    // Owners may open their own link, and existing friends may use it again; both get the answer
    // without a second friendship or message.
    if (owner !== user && !owner.friends.has(user.id)) {
      befriend(owner, user);
      sendFriendsChanged(database, owner, user);
    }
    return { ownerId: owner.id, ownerName: owner.profile.displayName };
  },
} satisfies Partial<Handlers<typeof denEndpoints>>;
