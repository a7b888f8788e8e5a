// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { askBeforeUnload } from '#core/platform/reloadApp.ts';
import { holdUpdates } from './holdUpdates.ts';

test('an update does not take along what would be lost with the page', () => {
  const hold = vi.fn();
  let tell = () => undefined as unknown;
  globalThis.quorvel = {
    updates: {
      hold,
      onStatus: (hear: () => void) => {
        tell = hear;
        return () => undefined;
      },
    },
  } as never;
  const stop = holdUpdates();
  askBeforeUnload(() => true);
  tell();
  expect(hold).toHaveBeenLastCalledWith(true);
  stop();
  expect(hold).toHaveBeenLastCalledWith(false);
  globalThis.quorvel = undefined;
});
