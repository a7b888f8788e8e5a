/*
 * Checks when an admin session ends: after idle time, after its maximum time, after a clock change
 * and after a refused request. Time is simulated, so each test moves the clock by hand and then
 * calls `tick` or sends a request to let the session react.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Failure } from '#core/requests/failure.ts';
import { createAdminSession, formatTimeLeft } from './adminSession.ts';

const MINUTE_MS = 60_000;

beforeEach(() => void vi.useFakeTimers({ now: 0 }));
afterEach(() => void vi.useRealTimers());

const answer = async () => 'answer';
const pass = (minutes: number) => vi.setSystemTime(Date.now() + minutes * MINUTE_MS);

test('requests keep the console unlocked for up to thirty minutes, live updates do not', async () => {
  const { useConsole, run, peek, unlock, tick } = createAdminSession();
  // Ticks first, so a session whose time is up has already become a note when the state is read.
  const left = () => {
    tick();
    const { session, note } = useConsole.getState();
    return session ? formatTimeLeft(session) : note;
  };
  unlock('one');
  // The console renders a moment after unlocking, and must still show the full ten minutes.
  vi.setSystemTime(Date.now() + 20);
  expect(left()).toBe('10:00');
  pass(4);
  await peek(answer);
  expect(left()).toBe('6:00');
  await run(answer);
  expect(left()).toBe('10:00');
  // The last use was at minute 4, so these requests fall on minutes 13, 22 and 25. None comes
  // after ten idle minutes, but only five of the thirty minutes remain, although the idle limit
  // alone would allow ten.
  for (const minutes of [9, 9, 3]) {
    pass(minutes);
    await run(answer);
  }
  expect(left()).toBe('5:00');
  pass(5);
  expect(left()).toBe('The console locked itself. Unlock it again to continue.');
  await expect(run(answer)).rejects.toThrow('The console is locked.');
});

test('setting the clock back locks the console', () => {
  const { useConsole, unlock, tick } = createAdminSession();
  unlock('one');
  // Goes back one day. A plain subtraction would give the session a negative age and therefore
  // more time, yet it has to lock.
  pass(-24 * 60);
  tick();
  expect(useConsole.getState().session).toBeNull();
});

test('a refused session locks the console, other failures only reach the caller', async () => {
  const { useConsole, run, unlock } = createAdminSession();
  unlock('one');
  // Status 409 concerns the request itself, so the session stays. The 404 below ends it, and its
  // message becomes the note.
  await expect(run(() => Promise.reject(new Failure('refused', 'Too wide', 409)))).rejects.toThrow(
    'Too wide',
  );
  expect(useConsole.getState().session?.token).toBe('one');
  await expect(run(() => Promise.reject(new Failure('refused', 'Not here', 404)))).rejects.toThrow(
    'Not here',
  );
  expect(useConsole.getState()).toEqual({ session: null, note: 'Not here' });
});

test('a delayed response or refusal does not change a newer session', async () => {
  const { useConsole, run, unlock } = createAdminSession();
  unlock('one');
  // Placeholders until `run` starts. It calls its callback before its first await, so both are
  // replaced before the second unlock.
  let refuse = (_: unknown) => undefined as unknown;
  let reply = (_: unknown) => undefined as unknown;
  const refused = run(() => new Promise((_, reject) => (refuse = reject)));
  const answered = run(() => new Promise(resolve => (reply = resolve)));
  unlock('two');
  const newer = useConsole.getState();
  // Moves the clock so that a wrongly renewed `lastUsed` would differ from the state saved above.
  pass(1);
  refuse(new Failure('refused', 'Ended', 403));
  reply('late');
  await Promise.allSettled([refused, answered]);
  expect(useConsole.getState()).toEqual(newer);
});
