import type { PublicUser } from '#contract/people/session.ts';
import { keptList } from '../asking/kept.ts';
import { hearHub } from '../hub/hearHub.ts';
import { byId } from '../records/byId.ts';
import { api } from '../requests/api.ts';
import { useAuth } from '../session/auth.ts';

/** The people whom the user has blocked. */
export const blocks = keptList<PublicUser>({
  load: () => api.blocks(),
  explain: () => 'Could not load whom you have blocked.',
  // Another window may have blocked somebody, and they may be called otherwise by now.
  follow: reload =>
    hearHub({ FriendsChanged: reload, DirectoryChanged: () => blocks.items().length > 0 && reload() }),
});
export const useBlocks = blocks.useItems;

export const block = (userId: string) => api.block(userId).finally(blocks.reload);
export async function unblock(userId: string): Promise<void> {
  await api.unblock(userId);
  blocks.change(users => users.filter(({ id }) => id !== userId));
}

/** What they have been called since the page began, by user id. */
const names = new Map<string, ReadonlySet<string>>();
blocks.store.subscribe(() => {
  for (const { id, displayName } of blocks.items()) names.set(id, new Set(names.get(id)).add(displayName));
});

/** Quotes tell only the name of whom they quote, and that may be an old one. */
export const wasCalled = (userId: string, name: string): boolean => names.get(userId)?.has(name) === true;

/** What a blocked person says is covered, until the user asks for it. */
export const useIsBlocked = (userId: string | null | undefined): boolean =>
  blocks.useItem(userId) !== undefined;

export const isBlocked = (userId: string): boolean => byId(blocks.items()).has(userId);

/**
 * Whether something that a person does may notify the user, count as unread, or show as typing. Not for the user
 * themselves, nor for people whom they have blocked.
 */
export const mayCallUser = (userId: string): boolean =>
  userId !== useAuth.getState().user?.id && !isBlocked(userId);
