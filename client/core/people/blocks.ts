import type { PublicUser } from '#contract/people/session.ts';
import { subscribeHubEvents } from '../hub/subscribeHubEvents.ts';
import { createSharedList } from '../loading/sharedData.ts';
import { indexById } from '../records/byId.ts';
import { api } from '../requests/api.ts';
import { useAuth } from '../session/auth.ts';

export const blocks = createSharedList<PublicUser>({
  load: () => api.blocks(),
  getErrorText: () => 'Could not load the people you blocked.',
  // Someone may have been blocked in another window, or may have changed their name.
  follow: reload => subscribeHubEvents({ FriendsChanged: reload, DirectoryChanged: reload }),
});

export const block = (userId: string) => api.block(userId).finally(blocks.reload);
export const unblock = (userId: string) => api.unblock(userId).finally(blocks.reload);

/** Returns the blocked people by id. Their messages are covered until the user wants to see them. */
export const useBlockedPeople = () => indexById(blocks.useItems());

export const useIsBlocked = (userId: string | null | undefined): boolean =>
  blocks.useItem(userId) !== undefined;

export const isBlocked = (userId: string): boolean => indexById(blocks.items()).has(userId);

/**
 * True if something that a person does may notify the user, count as unread, or show as typing. False for the user
 * themselves, and for people they have blocked.
 */
export const canNotifyUser = (userId: string): boolean =>
  userId !== useAuth.getState().user?.id && !isBlocked(userId);
