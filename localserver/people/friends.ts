/*
 * Keeps friendships, friend requests and blocks. A friendship is stored on both accounts, but a
 * request only on the person who was asked, in `requestedBy`, and a block only on the person who
 * made it. The handlers that act on someone else refuse first and change the sets afterwards, so a
 * refusal leaves them as they were. They end by sending `FriendsChanged`, which has clients load
 * the new state.
 */
import type { friendEndpoints } from '#contract/people/friends.ts';
import { record, text } from '#rules/checks.ts';
import { Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import { endDenVisit } from '../dens/entry.ts';
import { endCallBetween } from '../voice/calls.ts';
import type { Handlers } from '../web/handlers.ts';
import type { Account } from './accounts.ts';
import { findByName, getAccount, toPublicUser } from './directory.ts';

function people(database: Database, ids: Iterable<string>) {
  return [...ids].map(id => toPublicUser(getAccount(database, id)));
}

/**
 * Clears both directions, because either person may have asked. Deleting an id that isn't in a set
 * does nothing, so callers needn't check first.
 */
function deleteRequests(one: Account, other: Account) {
  one.requestedBy.delete(other.id);
  other.requestedBy.delete(one.id);
}

/**
 * Both sets must change together, because later checks read just one side of the friendship.
 */
export function befriend(one: Account, other: Account) {
  deleteRequests(one, other);
  one.friends.add(other.id);
  other.friends.add(one.id);
}

export function unfriend(one: Account, other: Account) {
  deleteRequests(one, other);
  one.friends.delete(other.id);
  other.friends.delete(one.id);
}

/**
 * Makes both people's clients reload their lists of friends, and check again what they can see of each other's activity.
 */
export const sendFriendsChanged = ({ hub }: Database, one: Account, other: Account) =>
  hub.sendToPeople([one.id, other.id], 'FriendsChanged');

export const friendHandlers = {
  friends: ({ database, user }) => people(database, user.friends),

  pendingFriends({ database, user }) {
    // The asker's own account doesn't record the request, so outgoing ones are found by searching
    // all accounts.
    const asked = [...database.accounts.values()].filter(({ requestedBy }) => requestedBy.has(user.id));
    return [
      ...people(database, user.requestedBy).map(one => ({ user: one, direction: 'incoming' as const })),
      ...asked.map(one => ({ user: toPublicUser(one), direction: 'outgoing' as const })),
    ];
  },

  sendFriendRequest({ database, user, body }) {
    const other = findByName(database, body(record({ userName: text() })).userName);
    // An unknown name, an account that isn't admitted yet and a person who blocked the user all
    // get the same answer, so the user can't tell that they were blocked.
    if (!other?.admitted || other.blocked.has(user.id)) throw new Refusal(404, 'Nobody has that username.');
    if (other.id === user.id) throw new Refusal(400, "That's your own username.");
    if (user.blocked.has(other.id)) throw new Refusal(400, "You've blocked this person. Unblock them first.");
    if (user.friends.has(other.id)) throw new Refusal(400, "You're already friends.");
    // If Priya has already asked Sam, Sam's request makes them friends at once. Asking twice adds
    // nothing and sends no second `FriendRequestReceived`.
    if (user.requestedBy.has(other.id)) {
      befriend(user, other);
    } else if (!other.requestedBy.has(user.id)) {
      other.requestedBy.add(user.id);
      database.hub.sendToPeople([other.id], 'FriendRequestReceived', toPublicUser(user));
    }
    sendFriendsChanged(database, user, other);
  },

  acceptFriend({ database, user, path }) {
    const other = getAccount(database, path.userId);
    // Without this check, people could befriend anyone who never asked them.
    if (!user.requestedBy.has(other.id)) throw new Refusal(404, 'That request was withdrawn.');
    befriend(user, other);
    sendFriendsChanged(database, user, other);
  },

  declineFriend({ database, user, path }) {
    const other = getAccount(database, path.userId);
    // This also withdraws a request that the user sent to the other person.
    deleteRequests(user, other);
    sendFriendsChanged(database, user, other);
  },

  removeFriend({ database, user, path }) {
    const other = getAccount(database, path.userId);
    unfriend(user, other);
    sendFriendsChanged(database, user, other);
  },

  blocks: ({ database, user }) => people(database, user.blocked),

  block({ database, user, path }) {
    const other = getAccount(database, path.userId);
    if (other.id === user.id) throw new Refusal(400, "You can't block yourself.");
    // Ends the friendship and open requests too, so unblocking later doesn't bring them back.
    unfriend(user, other);
    user.blocked.add(other.id);
    // Called in both orders, because either person may be the visitor.
    endDenVisit(database, user.id, other.id);
    endDenVisit(database, other.id, user.id);
    endCallBetween(database, user.id, other.id);
    sendFriendsChanged(database, user, other);
  },

  unblock({ database, user, path }) {
    user.blocked.delete(path.userId);
    // Only the user's own clients are told. The other person gets no sign of the unblocking.
    database.hub.sendToPeople([user.id], 'FriendsChanged');
  },
} satisfies Handlers<typeof friendEndpoints>;
