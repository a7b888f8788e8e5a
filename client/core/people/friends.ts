import type { FriendRequest } from '#contract/people/friends.ts';
import type { PublicUser } from '#contract/people/session.ts';
import { kept, keptList } from '../asking/kept.ts';
import { quietCommand } from '../hub/commands.ts';
import { hearHub } from '../hub/hearHub.ts';
import { together } from '../listeners.ts';
import { notify } from '../notifications/notify.ts';
import { api } from '../requests/api.ts';
import { isRefused } from '../requests/failure.ts';
import { takeAway } from '../requests/takeAway.ts';

/** Somebody may have edited their profile, too. */
const follow = (reload: () => void) => hearHub({ FriendsChanged: reload, DirectoryChanged: reload });

export const friends = keptList<PublicUser>({
  async load() {
    const loaded = await api.friends();
    // Whether a new friend is in theirs was not told before.
    void quietCommand('RequestDenPresence')();
    return loaded;
  },
  follow,
});

/** The open friend requests, in both directions. */
export const friendRequests = kept<readonly FriendRequest[]>({
  load: () => api.pendingFriends(),
  explain: () => 'Could not load your friend requests.',
  follow,
});

export const { items: friendsNow, useItems: useFriends, useItem: useFriend } = friends;

/** Gives the function that ends it. */
export const startFriends = () =>
  together([
    friends.start(),
    friendRequests.start(),
    hearHub({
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
export const askToBeFriends = changing(name => api.sendFriendRequest(name.trim().replace(/^@/, '')));
export const acceptFriend = changing(userId =>
  api.acceptFriend(userId).catch(async failure => {
    if (isRefused(failure)) await friends.reload();
    // An earlier press has worked, and only its answer got lost.
    if (!friendsNow().some(({ id }) => id === userId)) throw failure;
  }),
);
export const declineFriend = changing(api.declineFriend);
export const removeFriend = changing(userId => takeAway(userId, api.removeFriend(userId), api.friends));
