import { useState } from 'react';
import type { PublicUser } from '#contract/people/session.ts';
import { errorText } from '#core/errorText.ts';
import { useSocial } from '#core/messages/social.ts';
import { pressOnce } from '#core/presses.ts';

type Direction = 'incoming' | 'outgoing' | 'none';

const LABELS: Readonly<Record<Direction, string>> = {
  incoming: 'Accept friend request',
  outgoing: 'Request pending — Cancel',
  none: 'Add Friend',
};

const directionOf = (userId: string): Direction =>
  useSocial.getState().pending.find(({ user }) => user.id === userId)?.direction ?? 'none';

/** Takes the own request back, or else asks, which accepts a request of the other side. Gives what went wrong. */
async function change({ id, userName }: PublicUser): Promise<string | null> {
  const social = useSocial.getState();
  if (directionOf(id) === 'outgoing') {
    await social.decline(id);
    return directionOf(id) === 'outgoing'
      ? 'Request cancelled, but its status could not be refreshed. Please try again later.'
      : null;
  }
  const refusal = await social.sendRequest(userName);
  if (refusal !== null) return refusal;
  const isKnown = directionOf(id) !== 'none' || useSocial.getState().friends.some(friend => friend.id === id);
  return isKnown ? null : 'Request sent, but its status could not be refreshed. Please try again later.';
}

/** The next step towards being friends with somebody who is no friend yet, for a button or a menu. */
export function useFriendRequest(person: PublicUser) {
  const direction = useSocial(
    ({ pending }) => pending.find(({ user }) => user.id === person.id)?.direction ?? 'none',
  );
  const [isBusy, setIsBusy] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const press = () =>
    pressOnce(`friend ${person.id}`, async () => {
      setIsBusy(true);
      setError(null);
      setError(await change(person).catch(failure => errorText(failure, 'Could not update friend request.')));
      setIsBusy(false);
    });
  return { direction, label: LABELS[direction], isBusy, error, press };
}
