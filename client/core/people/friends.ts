import type { FriendRequest } from '#contract/people/friends.ts';
import type { PublicUser } from '#contract/people/session.ts';
import { createSharedData, createSharedList } from '../asking/sharedData.ts';
import { silentCommand } from '../hub/commands.ts';
import { subscribeHubEvents } from '../hub/subscribeHubEvents.ts';
import { combineStops } from '../listeners.ts';
import { notify } from '../notifications/notify.ts';
import { api } from '../requests/api.ts';
import { ensureRemoved } from '../requests/ensureRemoved.ts';
import { isRefused } from '../requests/failure.ts';

/** Somebody may have edited their profile, too. */
const follow = (reload: () => void) =>
  subscribeHubEvents({ FriendsChanged: reload, DirectoryChanged: reload });

export const friends = createSharedList<PublicUser>({
  async load() {
    const loaded = await api.friends();
    // Whether a new friend is in theirs was not told before.
    void silentCommand('RequestDenPresence')();
    return loaded;
  },
  follow,
});

/** The open friend requests, in both directions. */
export const friendRequests = createSharedData<readonly FriendRequest[]>({
  load: () => api.pendingFriends(),
  getErrorText: () => 'Could not load your friend requests.',
  follow,
});

export const { items: friendsNow, useItems: useFriends, useItem: useFriend } = friends;

/** Gives the function that ends it. */
export const startFriends = () =>
  combineStops([
    friends.start(),
    friendRequests.start(),
    subscribeHubEvents({
      FriendRequestReceived: ({ displayName }) =>
        notify({
          title: 'Friend request',
          body: `${displayName} sent you a friend request.`,
          kind: 'notify',
          target: { type: 'friend-request' },
        }),
    }),
  ]);

/** The changes pass a failure on. Once they end, the lists are as new as can be. */
const changing =
  (change: (name: string) => Promise<unknown>) =>
  async (name: string): Promise<void> => {
    await change(name);
    await Promise.all([friends.reload(), friendRequests.reload()]);
  };
/** Sends a friend request. The name may begin with an @, as cards write it. */
export const sendFriendRequest = changing(name => api.sendFriendRequest(name.trim().replace(/^@/, '')));
export const acceptFriend = changing(userId =>
  api.acceptFriend(userId).catch(async failure => {
    if (isRefused(failure)) await friends.reload();
    // An earlier press has worked, and only its answer got lost.
    if (!friendsNow().some(({ id }) => id === userId)) throw failure;
  }),
);
export const declineFriend = changing(api.declineFriend);
export const removeFriend = changing(userId => ensureRemoved(userId, api.removeFriend(userId), api.friends));
