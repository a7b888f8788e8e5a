import { create } from 'zustand';
import type { PublicUser } from '#contract/people/session.ts';
import { ignoreFailure, latestOnly, retry } from '../async.ts';
import { hearHub } from '../hub/hearHub.ts';
import { subscribeMissed } from '../hub/missed.ts';
import { untilAnswered } from '../hub/untilAnswered.ts';
import { together } from '../listeners.ts';
import { api } from '../requests/api.ts';
import { keepSame } from '../sameRecords.ts';
import { useAuth } from '../session/auth.ts';

const RETRY_MS = 10_000;

type Blocks = {
  readonly users: readonly PublicUser[];
  readonly loaded: boolean;
  /** The newest try to load them has failed. */
  readonly hasFailed: boolean;
  load(): Promise<void>;
  /** Asks until the list is there. Gives the function that ends it. */
  start(): () => void;
  /** Both pass a failure on. */
  block(userId: string): Promise<void>;
  unblock(userId: string): Promise<void>;
};

/** The people whom the user has blocked. */
export const useBlocks = create<Blocks>()((set, get) => {
  const begin = latestOnly();
  async function load() {
    const isLatest = begin();
    const users = await untilAnswered(api.blocks, () => isLatest() && set({ hasFailed: true }));
    if (isLatest()) set({ users: keepSame(get().users, users), loaded: true, hasFailed: false });
  }
  return {
    users: [],
    loaded: false,
    hasFailed: false,
    load: () => ignoreFailure(load(), 'the list known so far stays'),
    start() {
      let isEnded = false;
      void retry(RETRY_MS, async () => {
        if (!isEnded) await get().load();
        return isEnded || get().loaded;
      });
      const stop = together([
        subscribeMissed(get().load),
        hearHub({
          // Another window may have blocked somebody.
          FriendsChanged: () => get().load(),
          // They may be called otherwise by now.
          DirectoryChanged: () => get().users.length > 0 && get().load(),
        }),
      ]);
      return () => {
        isEnded = true;
        stop();
      };
    },
    async block(userId) {
      await api.block(userId);
      await get().load();
    },
    async unblock(userId) {
      await api.unblock(userId);
      set({ users: get().users.filter(({ id }) => id !== userId) });
      // A list that was asked for before would bring the person back.
      void get().load();
    },
  };
});

/** What they have been called since the page began, by user id. */
const names = new Map<string, ReadonlySet<string>>();
useBlocks.subscribe(({ users }) => {
  for (const { id, displayName } of users) names.set(id, new Set(names.get(id)).add(displayName));
});

/** Quotes tell only the name of whom they quote, and that may be an old one. */
export const wasCalled = (userId: string, name: string): boolean => names.get(userId)?.has(name) === true;

const isAmong = ({ users }: Blocks, userId: string | null | undefined) =>
  users.some(({ id }) => id === userId);

/** What a blocked person says is covered, until the user asks for it. */
export const useIsBlocked = (userId: string | null | undefined): boolean =>
  useBlocks(state => isAmong(state, userId));

export const isBlocked = (userId: string): boolean => isAmong(useBlocks.getState(), userId);

/**
 * Whether what somebody does may call for the user: notify, count as unread, show them typing. Nobody is called by
 * themselves, nor by people whom they have blocked.
 */
export const mayCallUser = (userId: string): boolean =>
  userId !== useAuth.getState().user?.id && !isBlocked(userId);
