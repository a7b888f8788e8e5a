import { create } from 'zustand';
import { ignoreFailure } from '#core/async.ts';
import { twoDigits } from '#core/format.ts';
import { Failure } from '#core/requests/failure.ts';
import { msSince } from '#core/time/msSince.ts';
import { adminApi } from '../adminApi.ts';

const IDLE_LOCK_MS = 10 * 60_000;
const MAX_UNLOCK_MS = 30 * 60_000;

/** What the unlocked console holds, in memory only. */
type AdminSession = {
  readonly token: string;
  readonly unlockedAt: number;
  readonly lastUsed: number;
};

type ConsoleState = {
  readonly session: AdminSession | null;
  /** Why the console locked, for the unlock screen. */
  readonly note: string;
};

/** Makes one call in the admin session's name. It fails when there is none any more: nothing counts as done then. */
export type AdminCall = <Answer>(call: (token: string) => Promise<Answer>) => Promise<Answer>;

/** Until the console locks itself: after ten idle minutes, and after thirty in any case. Time asleep counts. */
const msLeft = ({ lastUsed, unlockedAt }: AdminSession): number =>
  Math.min(IDLE_LOCK_MS - msSince(lastUsed), MAX_UNLOCK_MS - msSince(unlockedAt));

/** How long it stays unlocked: `9:05`. A second that has begun counts, so it starts at `10:00`. */
export function timeLeft(session: AdminSession): string {
  const seconds = Math.ceil(Math.max(0, msLeft(session)) / 1000);
  return `${Math.floor(seconds / 60)}:${twoDigits(seconds % 60)}`;
}

const LOCKED = 'The console is locked.';

const isRefusedSession = (failure: unknown): failure is Failure =>
  failure instanceof Failure && (failure.status === 403 || failure.status === 404);

/** The one admin session of an open console, through which everything in it reaches the server. */
export function adminSession() {
  const useConsole = create<ConsoleState>()(() => ({ session: null, note: '' }));
  const current = () => useConsole.getState().session;
  const drop = (note: string) => useConsole.setState({ session: null, note });

  const caller =
    (isUse: boolean): AdminCall =>
    async call => {
      const token = current()?.token;
      if (!token) throw new Error(LOCKED);
      // Whatever comes late must not touch the session after this one.
      const isSame = () => current()?.token === token;
      try {
        const answer = await call(token);
        const session = current();
        if (isUse && session && isSame())
          useConsole.setState({ session: { ...session, lastUsed: Date.now() } });
        return answer;
      } catch (failure) {
        if (isRefusedSession(failure) && isSame()) drop(failure.message || LOCKED);
        throw failure;
      }
    };

  return {
    useConsole,
    /** Counts as use of the console. */
    run: caller(true),
    /** The same for requests that the page makes by itself: they do not keep the console open. */
    peek: caller(false),
    unlock(token: string) {
      const now = Date.now();
      useConsole.setState({ session: { token, unlockedAt: now, lastUsed: now }, note: '' });
    },
    lock() {
      const token = current()?.token;
      drop('');
      if (token) void ignoreFailure(adminApi.adminLock(token), 'the client has forgotten the session anyway');
    },
    /** Locks the console once its time is over. */
    tick() {
      const session = current();
      if (session && msLeft(session) <= 0) drop('The console locked itself. Unlock it again to continue.');
    },
  };
}
