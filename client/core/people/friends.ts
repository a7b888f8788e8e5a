import { create } from 'zustand';
import type { FriendRequest } from '#contract/people/friends.ts';
import type { PublicUser } from '#contract/people/session.ts';
import { askedAgain, ignoreFailure, whileMissing } from '../async.ts';
import { getHub } from '../hub/chatHub.ts';
import { hearHub } from '../hub/hearHub.ts';
import { subscribeMissed } from '../hub/missed.ts';
import { together } from '../listeners.ts';
import { notify } from '../notices/notify.ts';
import { api } from '../requests/api.ts';
import { failureText, isRefused } from '../requests/failure.ts';
import { keepEqual, keepSame } from '../sameRecords.ts';

type Friends = {
  /** An empty list means that there are none. */
  readonly loaded: boolean;
  /** They could not be loaded the last time, and are not known. */
  readonly failed: boolean;
  readonly friends: readonly PublicUser[];
  /** Open friend requests, in both directions. */
  readonly pending: readonly FriendRequest[];

  /** Loads, and hears the hub. Gives the function that ends it. */
  start(): () => void;
  /** Loads friends and requests. Never fails. */
  load(): Promise<void>;

  /** Gives null, or the text that says why not. */
  sendRequest(userName: string): Promise<string | null>;
  accept(userId: string): Promise<void>;
  decline(userId: string): Promise<void>;
  remove(userId: string): Promise<void>;
};

/** The user's friends, and who wants to be one. */
export const useFriends = create<Friends>()((set, get) => {
  const friendList = askedAgain(api.friends);
  const requestList = askedAgain(api.pendingFriends);

  async function loadFriends(): Promise<void> {
    const friends = await friendList.load();
    if (friends) set({ friends: keepSame(get().friends, friends), loaded: true, failed: false });
  }
  async function loadRequests(): Promise<void> {
    const pending = await requestList.load();
    if (pending) set({ pending: keepEqual(get().pending, pending) });
  }

  return {
    loaded: false,
    failed: false,
    friends: [],
    pending: [],

    start() {
      const { load } = get();
      const stop = together([
        whileMissing(() => friendList.isOld() || requestList.isOld(), load),
        hearHub({
          FriendsChanged: load,
          // Somebody has edited their profile.
          DirectoryChanged: load,
          FriendRequestReceived: ({ displayName }) =>
            notify({
              title: 'Friend request',
              body: `${displayName} sent you a friend request.`,
              kind: 'notify',
              target: { type: 'friend-request' },
            }),
        }),
        subscribeMissed(cause => cause === 'return' && void load()),
      ]);
      void load();
      return stop;
    },

    async load() {
      await Promise.all([
        ignoreFailure(loadFriends(), 'friends are asked for again soon'),
        ignoreFailure(loadRequests(), 'friend requests are asked for again soon'),
      ]);
      if (!get().loaded) set({ failed: true });
      const hub = getHub();
      if (hub.state !== 'Connected') return;
      await ignoreFailure(hub.invoke('RequestDenPresence'), 'the next load asks who is in a den again');
    },

    async sendRequest(userName) {
      try {
        // Cards write names with an @ in front.
        await api.sendFriendRequest(userName.trim().replace(/^@/, ''));
      } catch (error) {
        return failureText(error, 'Could not send request.');
      }
      await get().load();
      return null;
    },
    async accept(userId) {
      await api.acceptFriend(userId).catch(async failure => {
        if (isRefused(failure)) await get().load();
        // An earlier press has worked, and only its answer got lost.
        if (!get().friends.some(({ id }) => id === userId)) throw failure;
      });
      await get().load();
    },
    async decline(userId) {
      await api.declineFriend(userId);
      await get().load();
    },
    async remove(userId) {
      await api.removeFriend(userId);
      await get().load();
    },
  };
});
