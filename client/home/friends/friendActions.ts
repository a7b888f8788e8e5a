import { create } from 'zustand';
import { tellLateFailure } from '#core/notifications/news.ts';
import { friendRequests, friends } from '#core/people/friends.ts';
import { failureText } from '#core/requests/failure.ts';

type FriendAction = (userId: string) => Promise<void>;

type FriendActions = {
  /** Whose request or friendship is being changed. One at a time. */
  readonly userId: string | null;
  readonly action: FriendAction | null;
  readonly error: string | null;
  /** The page is there, and shows it. */
  readonly isShown: boolean;
};

export const useFriendActions = create<FriendActions>()(() => ({
  userId: null,
  action: null,
  error: null,
  isShown: false,
}));

const DEEDS = { request: 'Updating a friend request', friend: 'Removing a friend' };

/**
 * Accepts, declines or removes; a second one while it runs is ignored. Never fails: the page shows why it did not work, and a
 * toast once the page was left.
 */
export async function runFriendAction(
  userId: string,
  kind: 'request' | 'friend',
  action: FriendAction,
): Promise<void> {
  if (useFriendActions.getState().userId !== null) return;
  useFriendActions.setState({ userId, action, error: null });
  let error: string | null = null;
  try {
    await action(userId);
    const isStillThere =
      kind === 'request'
        ? friendRequests.now()?.some(({ user }) => user.id === userId)
        : friends.now()?.some(({ id }) => id === userId);
    if (isStillThere)
      error = 'Updated, but the latest status could not be refreshed. Please try again later.';
  } catch (failure) {
    error = failureText(failure, 'Could not update your friends. Please try again.');
    if (!useFriendActions.getState().isShown) tellLateFailure(DEEDS[kind], failure, error);
  }
  const { isShown } = useFriendActions.getState();
  useFriendActions.setState({ userId: null, action: null, error: isShown ? error : null });
}
