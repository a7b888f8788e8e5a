import type { PublicUser } from '#contract/people/session.ts';
import { kept } from '../asking/kept.ts';
import { hearHub } from '../hub/hearHub.ts';
import { keepSame } from '../records/sameRecords.ts';
import { api } from '../requests/api.ts';
import { useAuth } from '../session/auth.ts';

/** The people whom the user has blocked. */
export const blocks = kept<readonly PublicUser[]>({
  load: () => api.blocks(),
  keep: keepSame,
  explain: () => 'Could not load whom you have blocked.',
  // Another window may have blocked somebody, and they may be called otherwise by now.
  follow: reload =>
    hearHub({ FriendsChanged: reload, DirectoryChanged: () => blocks.now()?.length && reload() }),
});
const NOBODY: readonly PublicUser[] = [];
export const useBlocks = () => blocks.store(({ data = NOBODY }) => data);

export const block = (userId: string) => api.block(userId).finally(blocks.reload);
export async function unblock(userId: string): Promise<void> {
  await api.unblock(userId);
  blocks.change(users => users.filter(({ id }) => id !== userId));
}

/** What they have been called since the page began, by user id. */
const names = new Map<string, ReadonlySet<string>>();
blocks.store.subscribe(({ data: users = NOBODY }) => {
  for (const { id, displayName } of users) names.set(id, new Set(names.get(id)).add(displayName));
});

/** Quotes tell only the name of whom they quote, and that may be an old one. */
export const wasCalled = (userId: string, name: string): boolean => names.get(userId)?.has(name) === true;

const isAmong = (users: readonly PublicUser[], userId: string | null | undefined) =>
  users.some(({ id }) => id === userId);

/** What a blocked person says is covered, until the user asks for it. */
export const useIsBlocked = (userId: string | null | undefined): boolean =>
  blocks.store(({ data = NOBODY }) => isAmong(data, userId));

export const isBlocked = (userId: string): boolean => isAmong(blocks.now() ?? NOBODY, userId);

/**
 * Whether something that a person does may notify the user, count as unread, or show as typing. Not for the user
 * themselves, nor for people whom they have blocked.
 */
export const mayCallUser = (userId: string): boolean =>
  userId !== useAuth.getState().user?.id && !isBlocked(userId);
