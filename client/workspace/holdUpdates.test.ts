// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { askBeforeUnload } from '#core/platform/reloadApp.ts';
import { holdUpdates } from './holdUpdates.ts';

test.each([
  { what: 'take along what would be lost with the page', begin: () => askBeforeUnload(() => true) },
  {
    what: 'take the window away from under the hands of somebody who writes',
    begin() {
      const field = document.body.appendChild(document.createElement('textarea'));
      field.focus();
      return () => field.remove();
    },
  },
])('an update does not $what', ({ begin }) => {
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
  tell();
  expect(hold).not.toHaveBeenCalled();
  const end = begin();
  tell();
  expect(hold).toHaveBeenLastCalledWith(true);
  end();
  stop();
  expect(hold).toHaveBeenLastCalledWith(false);
  globalThis.quorvel = undefined;
});
