// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { PublicUser } from '#contract/people/session.ts';
import { setForceNotify } from '#core/notifications/focus.ts';
import { blocks } from '#core/people/blocks.ts';
import { isOnScreen } from './isOnScreen.ts';
import { trackReceipts } from './trackReceipts.ts';

// The test DOM has no layout, so the real function would find every row empty and off screen.
vi.mock('./isOnScreen.ts');

/**
 * Shared by all tests, so `recorded` must be cleared before each one. Within a test it survives a
 * restart of tracking, as in the app.
 */
const keeper = { load: vi.fn(), record: vi.fn(), recorded: new Set<number>() };
const list = document.createElement('div');
/**
 * Does nothing at first, so that `afterEach` can call it even if a test fails before tracking
 * starts.
 */
let stop: () => void = () => undefined;

/** Tracks messages 1 to `count` from someone else, and one of the user's own after them. */
function track(count: number, isForced = false) {
  const ids = Array.from({ length: count + 1 }, (_, index) => index + 1);
  list.innerHTML = ids.map(id => `<p data-mid="${id}"></p>`).join('');
  const messages = ids.map(id => ({ id, authorId: id > count ? 'sam' : 'maya' }));
  stop = trackReceipts({
    keeper,
    messages,
    readerId: 'sam',
    list,
    isForced,
    onReceipts: () => undefined,
  });
  // Long enough for the first check after the start delay and two repeated checks, but not for a
  // second regular load of receipts.
  return vi.advanceTimersByTimeAsync(2_000);
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  vi.mocked(isOnScreen).mockReturnValue(true);
  // `mockReset` also drops the answers set by an earlier test, so they are set again here.
  keeper.load.mockReset().mockResolvedValue([]);
  keeper.record.mockReset().mockResolvedValue(true);
  keeper.recorded.clear();
  // Tracking reads whether the user is active when it starts, so this must come first.
  window.dispatchEvent(new Event('focus'));
});
afterEach(() => {
  // Stops while the fake timers are still installed, because the tracker's timers belong to them.
  stop();
  setForceNotify(false);
  vi.useRealTimers();
});

test('records only other people’s messages, each once and 100 at a time', async () => {
  await track(250);
  // Later checks add no calls, because recorded ids are no longer unseen.
  expect(keeper.record.mock.calls.map(([ids]) => ids.length)).toEqual([100, 100, 50]);
  expect(keeper.load).toHaveBeenCalledExactlyOnceWith([251]);
  stop();
  await track(251);
  // Message 251 now comes from the other person. The first 250 are still in `recorded`, so only
  // this one is sent.
  expect(keeper.record).toHaveBeenLastCalledWith([251]);
});

test('covered messages do not count as seen', async () => {
  const tracked = track(2);
  // `track` has set up the rows, but its first check waits for the timers, so the attribute is
  // there in time.
  list.firstElementChild?.setAttribute('data-quiet', '');
  await tracked;
  expect(keeper.record.mock.calls).toEqual([[[2]]]);
});

test('does not record that the reader has seen messages from people they have blocked', async () => {
  blocks.store.setState({ data: [{ id: 'maya' } as PublicUser] });
  await track(1);
  expect(keeper.record).not.toHaveBeenCalled();
  blocks.store.setState({ data: [] });
  // The block is looked up in every check, so the message is recorded at the next one without a
  // restart.
  await vi.advanceTimersByTimeAsync(1_000);
  expect(keeper.record).toHaveBeenCalledExactlyOnceWith([1]);
});

test('retries failed requests, but less and less often while the server keeps failing', async () => {
  keeper.record.mockRejectedValueOnce(new Error('No.'));
  await track(1);
  expect(keeper.record.mock.calls).toEqual([[[1]], [[1]]]);
  stop();

  keeper.recorded.clear();
  for (const ask of [keeper.record, keeper.load]) ask.mockClear().mockRejectedValue(new Error('No.'));
  await track(1);
  // Without growing pauses, this minute would bring about 60 attempts to record and 12 to load,
  // both far above the limit.
  await vi.advanceTimersByTimeAsync(60_000);
  for (const ask of [keeper.record, keeper.load]) expect(ask.mock.calls.length).toBeLessThan(8);
});

test('messages do not count as seen in the background, in the first moment after returning, or under a call', async () => {
  window.dispatchEvent(new Event('blur'));
  await track(1);
  expect(keeper.record).not.toHaveBeenCalled();
  window.dispatchEvent(new Event('focus'));
  // Stops 1 ms short of the 300 ms that must pass after returning. The next step completes them.
  await vi.advanceTimersByTimeAsync(299);
  expect(keeper.record).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(keeper.record).toHaveBeenCalledTimes(1);
  stop();

  setForceNotify(true);
  await track(2);
  expect(keeper.record).toHaveBeenCalledTimes(1);
  stop();
  // Message 1 is already recorded, so the forced list adds just one call, for message 2.
  await track(2, true);
  expect(keeper.record).toHaveBeenCalledTimes(2);
});
