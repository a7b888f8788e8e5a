// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { askBeforeUnload } from '#core/platform/reloadApp.ts';
import { holdUpdates } from './holdUpdates.ts';

test.each([
  { what: 'unsaved data would be lost', begin: () => askBeforeUnload(() => true) },
  {
    what: 'the user is typing',
    begin() {
      const field = document.body.appendChild(document.createElement('textarea'));
      field.focus();
      return () => field.remove();
    },
  },
])('delays updates while $what', ({ begin }) => {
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
