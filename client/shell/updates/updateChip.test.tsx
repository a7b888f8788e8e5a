// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import type { UpdateStatus } from '#contract/desktop.ts';
import { wait } from '#core/async.ts';
import { click, getScreenText, openPageForEach, render, waitForText } from '#core/testing/screen.ts';

openPageForEach('maya');

test('an update asks about unsent files before it restarts the app', async () => {
  const install = vi.fn(async () => undefined);
  globalThis.quorvel = {
    updates: {
      status: async () => ({ state: 'downloaded', version: '9.0.0' }),
      onStatus: () => () => undefined,
      install,
    },
  } as never;
  const { default: UpdateChip } = await import('./UpdateChip.tsx');
  const { warnBeforeUnload } = await import('#core/platform/reloadApp.ts');
  // Reports something unsaved, which makes the restart ask first.
  warnBeforeUnload(() => true);
  render(() => <UpdateChip />);
  await click('Update');
  await waitForText('Unsent files and unsaved changes will be lost.');
  // The question alone must not install anything. Only its Restart button does.
  expect(install).not.toHaveBeenCalled();
  await click('Restart');
  await vi.waitFor(() => expect(install).toHaveBeenCalled());
});

test('shows an error if an update that the user has started could not be installed, but not if a check fails', async () => {
  // Holds the callback that the page subscribes with, so the test can send statuses. Until then, a
  // push does nothing.
  let push: (status: UpdateStatus) => void = () => undefined;
  globalThis.quorvel = {
    updates: {
      status: async () => null,
      onStatus(callback: typeof push) {
        push = callback;
        return () => undefined;
      },
      // The failure arrives as a status, while the promise itself resolves.
      install: async () => push({ state: 'error', message: 'Update failed. Try again later.' }),
    },
  } as never;
  const { default: UpdateChip } = await import('./UpdateChip.tsx');
  render(() => <UpdateChip />);
  // The push is repeated on each try, because one sent before the page has subscribed is lost.
  await vi.waitFor(() => {
    push({ state: 'downloaded', version: '9.0.0' });
    expect(getScreenText()).toContain('9.0.0 ready');
  });
  await click('Update');
  await waitForText('Update failed. Try again later.');
  // A new check clears the failure of the earlier install.
  push({ state: 'checking' });
  await vi.waitFor(() => expect(getScreenText()).toBe(''));
  // The same error as before, but no install was started since the check, so it must stay hidden.
  push({ state: 'error', message: 'Update failed. Try again later.' });
  // The screen is already empty, so the test waits to give a wrongly shown error time to appear.
  await wait(50);
  expect(getScreenText()).toBe('');
});
