import { create } from 'zustand';
import { tellLateFailure } from '#core/notifications/news.ts';
import { friendRequests, friends } from '#core/people/friends.ts';
import { failureText } from '#core/requests/failure.ts';

type FriendAction = (userId: string) => Promise<void>;

type FriendActions = {
  /** The person whose request or friendship is being changed. Only one at a time. */
  readonly userId: string | null;
  readonly action: FriendAction | null;
  readonly error: string | null;
  /** True while the friends page is open and can show errors. */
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
 * Accepts or declines a request, or removes a friend. Ignored while another change is running. Never rejects: errors are
 * shown on the page, or in a toast if the page has been closed.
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
