// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { reuseStage } from './reuseStage.ts';

// Runs after a failed test too, so that the fake clock can't leak into another test.
afterEach(() => {
  vi.useRealTimers();
});

test('returns the same stage within a minute, unless it has failed', async () => {
  vi.useFakeTimers();
  const events: string[] = [];
  let count = 0;
  // Holds the callback that `reuseStage` passes to the factory, so a call travels through its
  // error handling to the current panel.
  let fail: (message: string) => void = () => undefined;
  const createStage = reuseStage(async (container, onError) => {
    count += 1;
    // The number tells a reused stage from a newly built one.
    const name = `stage ${count}`;
    container.append(name);
    fail = onError;
    return {
      setPeople: async () => undefined,
      setPaused: () => undefined,
      wave: () => undefined,
      dispose: () => events.push(`${name} ends`),
    };
  });
  const openPanel = async () => {
    const panel = document.createElement('div');
    const stage = await createStage(panel, message => events.push(message));
    return { panel, leave: () => stage.dispose() };
  };

  const first = await openPanel();
  first.leave();
  expect(first.panel.textContent).toBe('');
  // One second short of the limit, so the stage is still kept.
  vi.advanceTimersByTime(59_000);
  const second = await openPanel();
  expect(second.panel.textContent).toBe('stage 1');
  // The second panel keeps the stage for more than a minute, and receives the stage's errors.
  vi.advanceTimersByTime(59_000);
  // A message that isn't empty marks the stage as failed, so leaving ends it at once instead of
  // starting the timer.
  fail('Lost');
  second.leave();
  expect(events).toEqual(['Lost', 'stage 1 ends']);

  const third = await openPanel();
  expect(third.panel.textContent).toBe('stage 2');
  third.leave();
  vi.advanceTimersByTime(60_000);
  expect(events.at(-1)).toBe('stage 2 ends');
});
