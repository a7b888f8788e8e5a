import { create } from 'zustand';
import type { PublicUser } from '#contract/people/session.ts';
import { createSharedList } from '../asking/sharedData.ts';
import { subscribeHubEvents } from '../hub/subscribeHubEvents.ts';
import { isEqual } from '../records/equalRecords.ts';
import { api } from '../requests/api.ts';
import { ensureRemoved } from '../requests/ensureRemoved.ts';
import { subscribePageUser } from '../requests/session/signedInUser.ts';
import { useAuth } from '../session/auth.ts';
import { getPersonalKey } from '../storage/personalKey.ts';
import { readStoredJson, writeStored } from '../storage/storage.ts';

/** The people whom the user has blocked. */
export const blocks = createSharedList<PublicUser>({
  load: () => api.blocks(),
  getErrorText: () => 'Could not load the people you blocked.',
  // Another window may have blocked somebody, and they may be called otherwise by now.
  follow: reload =>
    subscribeHubEvents({
      FriendsChanged: reload,
      DirectoryChanged: () => blocks.items().length > 0 && reload(),
    }),
});

/**
 * Their ids, as the server last told this device: while it does not answer, nobody comes back whom the user has shut out.
 */
export const useBlockedIds = create<ReadonlySet<string>>()(() => new Set());
const storedKey = () => getPersonalKey('quorvel:blocked');
subscribePageUser(() => {
  const stored = readStoredJson(storedKey());
  useBlockedIds.setState(new Set(Array.isArray(stored) ? stored : []), true);
});

function keepIds(ids: readonly string[]): void {
  if (isEqual([...useBlockedIds.getState()], ids)) return;
  useBlockedIds.setState(new Set(ids), true);
  writeStored(storedKey(), JSON.stringify(ids));
}
const idsBut = (userId: string) => [...useBlockedIds.getState()].filter(id => id !== userId);

// What was done counts at once, even if the list cannot be loaded.
export const block = (userId: string) =>
  api
    .block(userId)
    .then(() => {
      blocks.dropRunning();
      keepIds([...idsBut(userId), userId]);
    })
    .finally(blocks.reload);
export async function unblock(userId: string): Promise<void> {
  await ensureRemoved(userId, api.unblock(userId), api.blocks);
  const others = idsBut(userId);
  blocks.change(users => users.filter(({ id }) => id !== userId));
  // That list may be from before somebody else was blocked.
  keepIds(others);
}

/** What they have been called since the page began, by user id. */
const names = new Map<string, ReadonlySet<string>>();
blocks.store.subscribe(({ data, error }) => {
  // Even the same list as before is news: what was done here meanwhile may have been undone elsewhere.
  if (!data || error) return;
  for (const { id, displayName } of data) names.set(id, new Set(names.get(id)).add(displayName));
  keepIds(data.map(({ id }) => id));
});

/** Quotes tell only the name of whom they quote, and that may be an old one. */
export const hadName = (userId: string, name: string): boolean => names.get(userId)?.has(name) === true;

/** What a blocked person says is covered, until the user asks for it. */
export const useIsBlocked = (userId: string | null | undefined): boolean =>
  useBlockedIds(ids => ids.has(userId ?? ''));

export const isBlocked = (userId: string): boolean => useBlockedIds.getState().has(userId);

/**
 * Whether something that a person does may notify the user, count as unread, or show as typing. Not for the user
 * themselves, nor for people whom they have blocked.
 */
export const canNotifyUser = (userId: string): boolean =>
  userId !== useAuth.getState().user?.id && !isBlocked(userId);
