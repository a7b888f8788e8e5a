/*
 * Runs the updater against a fake shell updater and a fake clock. run() starts it and hands back
 * the events it registered, so a test plays the shell's part by calling them and then moving the
 * clock. What one run leaves for the next travels through update-attempt.json in a temporary
 * folder, so a test that needs an earlier failed install writes that file before it calls run().
 */
import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type AutoUpdater, updater } from './updater.ts';
import { updaterLog } from './updaterLog.ts';

let dir = '';
beforeEach(() => {
  dir = mkdtempSync(join(tmpdir(), 'quorvel-updates-'));
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  rmSync(dir, { recursive: true });
});

type UpdaterEvents = Parameters<AutoUpdater['start']>[0];

/** A running program of version 1.0.0, and the updater's events. */
function run() {
  const started: { current?: UpdaterEvents } = {};
  const quitAndInstall = vi.fn();
  const check = vi.fn(() => Promise.resolve());
  const updates = updater({
    auto: { start: events => void Object.assign(started, { current: events }), check, quitAndInstall },
    version: '1.0.0',
    attemptFile: join(dir, 'update-attempt.json'),
    log: updaterLog(join(dir, 'updater.log')),
    send: vi.fn(),
  });
  // Calls auto.start synchronously, so the events are there on the next line. It also makes the
  // first call of check at once.
  updates.start();
  if (!started.current) throw new Error('The updater was not started.');
  return { updates, quitAndInstall, check, events: started.current };
}

test('an update installs itself soon after the start, but later it waits for the user', () => {
  const early = run();
  vi.advanceTimersByTime(60_000);
  early.events.downloaded('1.1.0');
  // The first report already cleared installsItself, so this repeat sets no second timer and
  // quitAndInstall is called just once.
  early.events.downloaded('1.1.0');
  vi.advanceTimersByTime(1_500);
  expect(early.quitAndInstall.mock.calls).toEqual([[{ isSilent: true }]]);
  // With the record still there, the next run would read its own version 1.0.0 as "from", assume a
  // failed install, and add a message to the status compared below.
  rmSync(join(dir, 'update-attempt.json'));

  const late = run();
  // 240 seconds is past the 180 in which an update installs itself, but short of the 30 minutes
  // until the next periodic check.
  vi.advanceTimersByTime(240_000);
  late.events.downloaded('1.1.0');
  vi.advanceTimersByTime(1_500);
  expect(late.quitAndInstall).not.toHaveBeenCalled();
  // Later checks find nothing or fail. The downloaded version is still ready.
  late.events.checking();
  late.events.notFound();
  late.events.failed(new Error('offline'));
  expect(late.updates.status()).toEqual({ state: 'downloaded', version: '1.1.0' });
  late.updates.install();
  expect(JSON.parse(readFileSync(join(dir, 'update-attempt.json'), 'utf8'))).toEqual({
    from: '1.0.0',
    to: '1.1.0',
  });
});

test('an update held back by a talk is only installed when the user asks for it', () => {
  const { updates, events, quitAndInstall } = run();
  events.downloaded('1.1.0');
  vi.advanceTimersByTime(1_000);
  updates.hold(true);
  // The install timer fires at 1,500 ms, while the hold is on, and does nothing. Releasing the
  // hold at 2,000 ms sets no new timer.
  vi.advanceTimersByTime(1_000);
  updates.hold(false);
  vi.advanceTimersByTime(60_000);
  expect(quitAndInstall).not.toHaveBeenCalled();
  updates.install();
  expect(quitAndInstall).toHaveBeenCalled();
});

test('reports an update that did not install, and shows the installer next time', () => {
  writeFileSync(join(dir, 'update-attempt.json'), '{"from":"1.0.0","to":"1.1.0"}');
  // One byte over the limit of 1,000,000, so the log is deleted before the failure is written, and
  // the pattern below can match the whole file.
  writeFileSync(join(dir, 'updater.log'), 'x'.repeat(1_000_001));
  const { updates, events, quitAndInstall } = run();
  expect(readFileSync(join(dir, 'updater.log'), 'utf8')).toMatch(
    /^\S+Z error install of 1\.1\.0 did not apply; still on 1\.0\.0\n$/,
  );
  events.downloaded('1.1.0');
  vi.advanceTimersByTime(10_000);
  expect(quitAndInstall).not.toHaveBeenCalled();
  expect(updates.status()?.message).toBe('The last update did not install. Update now opens the installer.');
  updates.install();
  expect(quitAndInstall).toHaveBeenCalledWith({ isSilent: false });
});

test('does not install anything before a download, and reports failed checks', async () => {
  const { updates, check, events, quitAndInstall } = run();
  updates.install();
  expect([quitAndInstall.mock.calls, existsSync(join(dir, 'update-attempt.json'))]).toEqual([[], false]);
  // The start has already used up one call of check, so this single rejection meets the call that
  // the user makes.
  check.mockRejectedValueOnce(new Error('offline'));
  expect(await updates.check()).toEqual({
    state: 'error',
    message: 'Update check failed. Try again later.',
  });
  events.failed(new Error('bad hash'));
  expect(updates.status()?.message).toBe('Update failed. Try again later.');
});
