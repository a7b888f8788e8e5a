import type { PublicUser } from '#contract/people/session.ts';
import { useAction } from '#core/asking/useAction.ts';
import { useFriends } from '#core/people/friends.ts';
import { pressOnce } from '#core/presses.ts';

type Direction = 'incoming' | 'outgoing' | 'none';

const LABELS: Readonly<Record<Direction, string>> = {
  incoming: 'Accept friend request',
  outgoing: 'Request pending — Cancel',
  none: 'Add Friend',
};

const directionOf = (userId: string): Direction =>
  useFriends.getState().pending.find(({ user }) => user.id === userId)?.direction ?? 'none';

/** Takes the own request back, or else asks, which accepts a request of the other side. */
async function change({ id, userName }: PublicUser): Promise<void> {
  const friends = useFriends.getState();
  if (directionOf(id) === 'outgoing') {
    await friends.decline(id);
    if (directionOf(id) !== 'outgoing') return;
    throw new Error('Request cancelled, but its status could not be refreshed. Please try again later.');
  }
  const refusal = await friends.sendRequest(userName);
  if (refusal !== null) throw new Error(refusal);
  const isKnown =
    directionOf(id) !== 'none' || useFriends.getState().friends.some(friend => friend.id === id);
  if (!isKnown)
    throw new Error('Request sent, but its status could not be refreshed. Please try again later.');
}

/** The next step towards being friends with somebody who is no friend yet, for a button or a menu. */
export function useFriendRequest(person: PublicUser) {
  const direction = useFriends(
    ({ pending }) => pending.find(({ user }) => user.id === person.id)?.direction ?? 'none',
  );
  const { busy, error, run } = useAction();
  const press = () =>
    pressOnce(`friend ${person.id}`, () => run('Could not update friend request.', () => change(person)));
  return { direction, label: LABELS[direction], busy, error, press };
}
