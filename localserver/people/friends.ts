import type { friendEndpoints } from '#contract/people/friends.ts';
import { Refusal, record, text } from '../checks.ts';
import type { Account, House } from '../house.ts';
import type { Handlers } from '../web/handlers.ts';
import { accountById, findByName, publicUser } from './directory.ts';

function people(house: House, ids: Iterable<string>) {
  return [...ids].map(id => publicUser(accountById(house, id)));
}

function forgetRequests(one: Account, other: Account) {
  one.requestedBy.delete(other.id);
  other.requestedBy.delete(one.id);
}

export function befriend(one: Account, other: Account) {
  forgetRequests(one, other);
  one.friends.add(other.id);
  other.friends.add(one.id);
}

export function unfriend(one: Account, other: Account) {
  forgetRequests(one, other);
  one.friends.delete(other.id);
  other.friends.delete(one.id);
}

export const friendHandlers = {
  friends: ({ house, user }) => people(house, user.friends),

  pendingFriends({ house, user }) {
    const asked = [...house.accounts.values()].filter(({ requestedBy }) => requestedBy.has(user.id));
    return [
      ...people(house, user.requestedBy).map(one => ({ user: one, direction: 'incoming' as const })),
      ...asked.map(one => ({ user: publicUser(one), direction: 'outgoing' as const })),
    ];
  },

  sendFriendRequest({ house, user, body }) {
    const other = findByName(house, body(record({ userName: text() })).userName);
    if (!other || other.blocked.has(user.id)) throw new Refusal(404, 'Nobody has that username.');
    if (other.id === user.id) throw new Refusal(400, 'That is you.');
    if (user.blocked.has(other.id)) throw new Refusal(400, 'You blocked this person.');
    if (user.friends.has(other.id)) throw new Refusal(400, 'You are friends already.');
    if (user.requestedBy.has(other.id)) {
      befriend(user, other);
    } else {
      other.requestedBy.add(user.id);
      house.hub.tellPeople([other.id], 'FriendRequestReceived', publicUser(user));
    }
    house.hub.tellPeople([user.id, other.id], 'FriendsChanged');
  },

  acceptFriend({ house, user, path }) {
    const other = accountById(house, path.userId);
    if (!user.requestedBy.has(other.id)) throw new Refusal(404, 'That request was withdrawn.');
    befriend(user, other);
    house.hub.tellPeople([user.id, other.id], 'FriendsChanged');
  },

  declineFriend({ house, user, path }) {
    const other = accountById(house, path.userId);
    forgetRequests(user, other);
    house.hub.tellPeople([user.id, other.id], 'FriendsChanged');
  },

  removeFriend({ house, user, path }) {
    const other = accountById(house, path.userId);
    unfriend(user, other);
    house.hub.tellPeople([user.id, other.id], 'FriendsChanged');
  },

  blocks: ({ house, user }) => people(house, user.blocked),

  block({ house, user, path }) {
    const other = accountById(house, path.userId);
    if (other.id === user.id) throw new Refusal(400, 'That is you.');
    unfriend(user, other);
    user.blocked.add(other.id);
    house.hub.tellPeople([user.id, other.id], 'FriendsChanged');
  },

  unblock({ user, path }) {
    user.blocked.delete(path.userId);
  },
} satisfies Handlers<typeof friendEndpoints>;
