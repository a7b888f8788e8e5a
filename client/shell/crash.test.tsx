// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CrashBoundary } from './CrashBoundary.tsx';
import { allowCrashRestart, clearCrashCount } from './crashRestart.ts';

// The fake clock lets the tests skip the pauses. Crash counts live in session storage, so without
// clearing it, one test would use up the restarts of the next.
beforeEach(() => {
  vi.useFakeTimers();
  sessionStorage.clear();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

function Broken(): never {
  throw new Error('A view failed.');
}

test('the app restarts by itself after each of three quick crashes, but not after the fourth', async () => {
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  const reload = vi.spyOn(location, 'reload').mockReturnValue(undefined);
  // Keeps the expected errors out of the test output, and records them for the check at the end.
  const log = vi.spyOn(console, 'error').mockReturnValue(undefined);

  /** Crashes, waits, and returns the text on screen and the number of reloads so far. */
  const crash = async () => {
    const page = document.createElement('div');
    const root = createRoot(page);
    await act(() =>
      root.render(
        <CrashBoundary>
          <Broken />
        </CrashBoundary>,
      ),
    );
    // Longer than the 2,600 ms pause before a restart, so an automatic reload has happened by now
    // if there was one.
    vi.advanceTimersByTime(3_000);
    const alertText = page.querySelector('[role=alert] p')?.textContent;
    page.querySelector('button')?.click();
    await act(() => root.unmount());
    return [alertText, reload.mock.calls.length];
  };

  const restarting = 'Quorvel hit a snag and is restarting…';
  // Each of the first three crashes adds two reloads, one from the timer and one from the click.
  // The fourth adds only the click, so 6 becomes 7.
  expect(await crash()).toEqual([restarting, 2]);
  expect(await crash()).toEqual([restarting, 4]);
  expect(await crash()).toEqual([restarting, 6]);
  expect(await crash()).toEqual(['Quorvel keeps running into a problem. Try restarting manually.', 7]);
  expect(log).toHaveBeenCalledWith(
    '[Quorvel] Unhandled UI error:',
    expect.any(Error),
    expect.stringContaining('Broken'),
  );
});

test('limits restarts only after quick crashes, and not if there is no storage', () => {
  // Crashes five times, with a pause and an optional step before each, and collects the answers.
  const crashEvery = (pauseMs: number, between = (): void => undefined) =>
    Array.from({ length: 5 }, () => {
      vi.advanceTimersByTime(pauseMs);
      between();
      return allowCrashRestart();
    });
  expect(crashEvery(3_000)).toEqual([true, true, true, false, false]);
  // Storage still holds the used-up count from the line above, so this also shows that slow
  // crashes start a new count.
  expect(crashEvery(25_000)).toEqual([true, true, true, true, true]);
  expect(crashEvery(3_000, clearCrashCount)).toEqual([true, true, true, true, true]);

  // Makes reading fail, which leads `allowCrashRestart` to its `catch` and the answer true,
  // however quick the crashes are.
  vi.spyOn(sessionStorage, 'getItem').mockImplementation(() => {
    throw new Error('Storage is switched off.');
  });
  expect(crashEvery(3_000)).toEqual([true, true, true, true, true]);
});
