import { create } from 'zustand';
import { ignoreFailure } from '#core/async.ts';
import { Failure } from '#core/requests/failure.ts';
import { padTwoDigits } from '#core/text/format.ts';
import { getMsSince } from '#core/time/getMsSince.ts';
import { adminApi } from '../adminApi.ts';

const IDLE_LOCK_MS = 10 * 60_000;
const MAX_UNLOCK_MS = 30 * 60_000;

/** An unlocked session, kept in memory only. */
type AdminSession = {
  readonly token: string;
  readonly unlockedAt: number;
  readonly lastUsed: number;
};

type ConsoleState = {
  readonly session: AdminSession | null;
  /** Why the console locked, shown on the unlock screen. */
  readonly note: string;
};

/**
 * Calls an endpoint with the session's token. Rejects if the console is locked, because the action would
 * otherwise seem to have worked.
 */
export type AdminCall = <Answer>(call: (token: string) => Promise<Answer>) => Promise<Answer>;

/**
 * Milliseconds until the console locks itself: after ten minutes without use, and after thirty in any case. Time while the
 * device is asleep counts.
 */
const getMsLeft = ({ lastUsed, unlockedAt }: AdminSession): number =>
  Math.min(IDLE_LOCK_MS - getMsSince(lastUsed), MAX_UNLOCK_MS - getMsSince(unlockedAt));

/** Returns the time until the console locks, like `9:05`. Rounded up, so that it starts at `10:00`. */
export function formatTimeLeft(session: AdminSession): string {
  const seconds = Math.ceil(Math.max(0, getMsLeft(session)) / 1000);
  return `${Math.floor(seconds / 60)}:${padTwoDigits(seconds % 60)}`;
}

const LOCKED = 'The console is locked.';

const isRefusedSession = (failure: unknown): failure is Failure =>
  failure instanceof Failure && (failure.status === 403 || failure.status === 404);

export function createAdminSession() {
  const useConsole = create<ConsoleState>()(() => ({ session: null, note: '' }));
  const current = () => useConsole.getState().session;
  const endSession = (note: string) => useConsole.setState({ session: null, note });

  const createCall =
    (keepsUnlocked: boolean): AdminCall =>
    async call => {
      const token = current()?.token;
      if (!token) throw new Error(LOCKED);
      // A delayed response must not change a newer session.
      const isSame = () => current()?.token === token;
      try {
        const answer = await call(token);
        const session = current();
        if (keepsUnlocked && session && isSame())
          useConsole.setState({ session: { ...session, lastUsed: Date.now() } });
        return answer;
      } catch (failure) {
        if (isRefusedSession(failure) && isSame()) endSession(failure.message || LOCKED);
        throw failure;
      }
    };

  return {
    useConsole,
    /** For requests by the user. They keep the console unlocked. */
    run: createCall(true),
    /** For automatic requests. They don't keep the console unlocked. */
    peek: createCall(false),
    unlock(token: string) {
      const now = Date.now();
      useConsole.setState({ session: { token, unlockedAt: now, lastUsed: now }, note: '' });
    },
    lock() {
      const token = current()?.token;
      endSession('');
      if (token) void ignoreFailure(adminApi.adminLock(token), 'the client has forgotten the session anyway');
    },
    /** Locks the console if its time is up. */
    tick() {
      const session = current();
      if (session && getMsLeft(session) <= 0)
        endSession('The console locked itself. Unlock it again to continue.');
    },
  };
}
