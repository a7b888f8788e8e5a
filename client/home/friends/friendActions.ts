import { create } from 'zustand';
import { showLateFailure } from '#core/notifications/toastMessage.ts';
import { friendRequests, friends } from '#core/people/friends.ts';
import { getFailureText } from '#core/requests/failure.ts';

type FriendAction = (userId: string) => Promise<void>;

type FriendActions = {
  /** ID of the person whose request or friendship is being changed. Only one change runs at a time. */
  readonly userId: string | null;
  readonly action: FriendAction | null;
  readonly error: string | null;
  /** True while the friends page is open and can show errors. */
  readonly isPageOpen: boolean;
};

export const useFriendActions = create<FriendActions>()(() => ({
  userId: null,
  action: null,
  error: null,
  isPageOpen: false,
}));

const ERROR_TEXT = 'Could not update your friends. Please try again.';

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
    const isUnchanged =
      kind === 'request'
        ? friendRequests.now()?.some(({ user }) => user.id === userId)
        : friends.now()?.some(({ id }) => id === userId);
    if (isUnchanged) error = 'Updated, but the latest status could not be refreshed. Please try again later.';
  } catch (failure) {
    error = getFailureText(failure, ERROR_TEXT);
    if (!useFriendActions.getState().isPageOpen) showLateFailure(ERROR_TEXT, failure);
  }
  const { isPageOpen } = useFriendActions.getState();
  useFriendActions.setState({ userId: null, action: null, error: isPageOpen ? error : null });
}
