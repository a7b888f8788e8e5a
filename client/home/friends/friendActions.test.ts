/*
 * Checks that `runFriendAction` lets one change run at a time, and where its failures show up. The
 * steps share the same stores and build on each other, so their order matters.
 */
import { beforeEach, expect, test } from 'vitest';
import type { PublicUser } from '#contract/people/session.ts';
import { useToastMessage } from '#core/notifications/toastMessage.ts';
import { friendRequests, friends } from '#core/people/friends.ts';
import { runFriendAction, useFriendActions } from './friendActions.ts';

const luca = { id: 'luca' } as PublicUser;

// Luca is in both lists, so an action that leaves them alone looks like a change whose refresh
// failed.
beforeEach(() => {
  friends.replace([luca]);
  friendRequests.replace([{ user: luca, direction: 'incoming' }]);
  useFriendActions.setState({ isPageOpen: true });
});

test('runs one change at a time, and shows failures on the friends page, or in a toast if that page is closed', async () => {
  const actions: string[] = [];
  let finish: () => void = () => undefined;
  // The action starts before `runFriendAction` first waits, so `finish` already holds the real
  // resolver when this call returns.
  const first = runFriendAction('luca', 'request', async () => {
    actions.push('accept');
    await new Promise<void>(resolve => {
      finish = resolve;
    });
    // Without this, the request would still be listed and the first change would end with an
    // error.
    friendRequests.replace([]);
  });
  // Returns at once without calling its action, because the first change still holds `userId`.
  await runFriendAction('luca', 'friend', async () => void actions.push('remove'));
  expect(useFriendActions.getState().userId).toBe('luca');
  finish();
  await first;
  expect(actions).toEqual(['accept']);
  expect(useFriendActions.getState()).toMatchObject({ userId: null, error: null });

  await runFriendAction('luca', 'friend', async () => undefined);
  expect(useFriendActions.getState().error).toMatch(/^Updated, but/);
  await runFriendAction('luca', 'friend', async () => {
    throw new Error('That request was withdrawn.');
  });
  expect(useFriendActions.getState()).toMatchObject({ userId: null, error: 'That request was withdrawn.' });

  useFriendActions.setState({ isPageOpen: false });
  // The change itself worked, only the refresh failed, so there is nothing to report.
  await runFriendAction('luca', 'friend', async () => undefined);
  expect(useToastMessage.getState().message).toBeNull();
  // The toast has the general text as its title, unlike the page, which showed the error's own
  // message above.
  await runFriendAction('luca', 'friend', () => Promise.reject(new Error('Flooded.')));
  expect(useFriendActions.getState().error).toBeNull();
  expect(useToastMessage.getState().message?.title).toBe('Could not update your friends. Please try again.');
});
