import type { FriendRequest } from '#contract/people/friends.ts';
import type { PublicUser } from '#contract/people/session.ts';
import { silentCommand } from '../hub/commands.ts';
import { subscribeHubEvents } from '../hub/subscribeHubEvents.ts';
import { combineStops } from '../listeners.ts';
import { createSharedData, createSharedList } from '../loading/sharedData.ts';
import { notify } from '../notifications/notify.ts';
import { api } from '../requests/api.ts';

/** Both lists contain profiles, so reload them after profile changes, too. */
const follow = (reload: () => void) =>
  subscribeHubEvents({ FriendsChanged: reload, DirectoryChanged: reload });

export const friends = createSharedList<PublicUser>({
  async load() {
    const loaded = await api.friends();
    // The server hasn't sent yet whether new friends are in their den, so this requests it.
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

/** Loads friends and friend requests, and notifies the user about new requests. Returns a function that stops it. */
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

/** Reloads both lists after a change. Rejects if the change fails. */
const reloadAfter =
  (change: (name: string) => Promise<unknown>) =>
  async (name: string): Promise<void> => {
    await change(name);
    await Promise.all([friends.reload(), friendRequests.reload()]);
  };
/** Sends a friend request. The name may start with an @, as on profile cards. */
export const sendFriendRequest = reloadAfter(name => api.sendFriendRequest(name.trim().replace(/^@/, '')));
export const acceptFriend = reloadAfter(api.acceptFriend);
export const declineFriend = reloadAfter(api.declineFriend);
export const removeFriend = reloadAfter(api.removeFriend);
