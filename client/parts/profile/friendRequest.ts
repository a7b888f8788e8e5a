import type { PublicUser } from '#contract/people/session.ts';
import { useAction } from '#core/actions/useAction.ts';
import { declineFriend, friendRequests, friendsNow, sendFriendRequest } from '#core/people/friends.ts';

type Direction = 'incoming' | 'outgoing' | 'none';

const LABELS: Readonly<Record<Direction, string>> = {
  incoming: 'Accept friend request',
  outgoing: 'Request pending — Cancel',
  none: 'Add Friend',
};

const getDirection = (userId: string): Direction =>
  friendRequests.now()?.find(({ user }) => user.id === userId)?.direction ?? 'none';

/**
 * Cancels the user's own request, or sends one if there is none. Sending also accepts a request from the other person.
 * Returns an error message if the new status couldn't be loaded, or an empty string.
 */
async function takeNextStep({ id, userName }: PublicUser): Promise<string> {
  if (getDirection(id) === 'outgoing') {
    await declineFriend(id);
    if (getDirection(id) !== 'outgoing') return '';
    return 'Request cancelled, but its status could not be refreshed. Please try again later.';
  }
  await sendFriendRequest(userName);
  if (getDirection(id) !== 'none' || friendsNow().some(friend => friend.id === id)) return '';
  return 'Request sent, but its status could not be refreshed. Please try again later.';
}

/** Returns the next step towards a friendship, for a button or a menu. For people who aren't friends yet. */
export function useFriendRequest(person: PublicUser) {
  const direction = friendRequests.store(() => getDirection(person.id));
  const { busy, error, isMounted, run } = useAction();
  const press = () =>
    run({ errorText: 'Could not update friend request.' }, async () => {
      const unseen = await takeNextStep(person);
      if (unseen && isMounted()) throw new Error(unseen);
    });
  return { direction, label: LABELS[direction], busy, error, press };
}
