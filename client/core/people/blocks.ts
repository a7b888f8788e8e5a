import { create } from 'zustand';
import type { PublicUser } from '#contract/people/session.ts';
import { subscribeHubEvents } from '../hub/subscribeHubEvents.ts';
import { createSharedList } from '../loading/sharedData.ts';
import { isEqual } from '../records/equalRecords.ts';
import { api } from '../requests/api.ts';
import { subscribePageUser } from '../requests/session/signedInUser.ts';
import { useAuth } from '../session/auth.ts';
import { getPersonalKey } from '../storage/personalKey.ts';
import { readStoredJson, writeStored } from '../storage/storage.ts';

export const blocks = createSharedList<PublicUser>({
  load: () => api.blocks(),
  getErrorText: () => 'Could not load the people you blocked.',
  // Someone may have been blocked in another window, or may have changed their name.
  follow: reload => subscribeHubEvents({ FriendsChanged: reload, DirectoryChanged: reload }),
});

/**
 * The ids of blocked people. They are saved on this device, so that nobody the user has blocked reappears while
 * the server doesn't answer.
 */
export const useBlockedIds = create<ReadonlySet<string>>()(() => new Set());
const storedKey = () => getPersonalKey('quorvel:blocked');
subscribePageUser(() => {
  const stored = readStoredJson(storedKey());
  useBlockedIds.setState(new Set(Array.isArray(stored) ? stored : []), true);
});

function saveIds(ids: readonly string[]): void {
  if (isEqual([...useBlockedIds.getState()], ids)) return;
  useBlockedIds.setState(new Set(ids), true);
  writeStored(storedKey(), JSON.stringify(ids));
}
const getOtherIds = (userId: string) => [...useBlockedIds.getState()].filter(id => id !== userId);

// The change applies immediately, even if the list can't be loaded.
export const block = (userId: string) =>
  api
    .block(userId)
    .then(() => {
      blocks.dropRunning();
      saveIds([...getOtherIds(userId), userId]);
    })
    .finally(blocks.reload);
export async function unblock(userId: string): Promise<void> {
  await api.unblock(userId);
  const others = getOtherIds(userId);
  blocks.change(users => users.filter(({ id }) => id !== userId));
  // Changing the list also saves its ids, but the list may lack a newer block. So save the right ids afterwards.
  saveIds(others);
}

/** All names that blocked people have had since the page was loaded, by user id. */
const names = new Map<string, ReadonlySet<string>>();
blocks.store.subscribe(({ data, error }) => {
  // Save the ids even if the list is unchanged: a block that was added or removed here may have been undone elsewhere.
  if (!data || error) return;
  for (const { id, displayName } of data) names.set(id, new Set(names.get(id)).add(displayName));
  saveIds(data.map(({ id }) => id));
});

/** Returns whether a blocked person has had this name. Quotes contain only the author's name, which may be an old one. */
export const hadName = (userId: string, name: string): boolean => names.get(userId)?.has(name) === true;

/** True if the person is blocked. Their messages are covered until the user wants to see them. */
export const useIsBlocked = (userId: string | null | undefined): boolean =>
  useBlockedIds(ids => ids.has(userId ?? ''));

export const isBlocked = (userId: string): boolean => useBlockedIds.getState().has(userId);

/**
 * True if something that a person does may notify the user, count as unread, or show as typing. False for the user
 * themselves, and for people they have blocked.
 */
export const canNotifyUser = (userId: string): boolean =>
  userId !== useAuth.getState().user?.id && !isBlocked(userId);
