// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { warnBeforeUnload } from '#core/platform/reloadApp.ts';
import { holdUpdates } from './holdUpdates.ts';

// Each start function creates one reason to hold updates and returns the function that ends it.
test.each([
  { what: 'unsaved data would be lost', start: () => warnBeforeUnload(() => true) },
  {
    what: 'the user is typing',
    start() {
      const field = document.body.appendChild(document.createElement('textarea'));
      field.focus();
      return () => field.remove();
    },
  },
])('delays updates while $what', ({ start }) => {
  const hold = vi.fn();
  // Replaced by the check that holdUpdates passes to onStatus, so calling notify repeats that
  // check as an update announcement would.
  let notify = () => undefined as unknown;
  globalThis.quorvel = {
    updates: {
      hold,
      onStatus: (callback: () => void) => {
        notify = callback;
        return () => undefined;
      },
    },
  } as never;
  const stop = holdUpdates();
  notify();
  // Nothing is sent yet, because the first result equals the initial false.
  expect(hold).not.toHaveBeenCalled();
  const finish = start();
  notify();
  expect(hold).toHaveBeenLastCalledWith(true);
  finish();
  // Stopping sends false itself if the hold is still on.
  stop();
  expect(hold).toHaveBeenLastCalledWith(false);
  globalThis.quorvel = undefined;
});
