// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import type { UpdateStatus } from '#contract/desktop.ts';
import { wait } from '#core/async.ts';
import { eachOnPageOf, onScreen, press, see, show } from '#core/testing/screen.ts';

eachOnPageOf('maya');

test('an update asks about recovery codes and waiting files before it restarts the program', async () => {
  const install = vi.fn(async () => undefined);
  globalThis.quorvel = {
    updates: {
      status: async () => ({ state: 'downloaded', version: '9.0.0' }),
      onStatus: () => () => undefined,
      install,
    },
  } as never;
  const { useOpenDialogs } = await import('#core/navigation/screens.ts');
  const { useRecoveryCodes } = await import('#settings/account/recoveryCodes.ts');
  const { default: SettingsDialog } = await import('#settings/SettingsDialog.tsx');
  const { default: UpdateChip } = await import('./UpdateChip.tsx');
  useRecoveryCodes.setState({ shown: ['porch-lamp'] });
  show(() => {
    const settings = useOpenDialogs(open => open.settings);
    return (
      <>
        <UpdateChip />
        {settings && <SettingsDialog {...settings} onClose={() => undefined} />}
      </>
    );
  });
  await press('Update');
  await see('Have you saved your recovery codes?');
  expect(install).not.toHaveBeenCalled();
  const { askBeforeUnload } = await import('#core/platform/reloadApp.ts');
  askBeforeUnload(() => true);
  await press('I saved them');
  await see('Unsent files and unsaved changes will be lost.');
  expect(install).not.toHaveBeenCalled();
  await press('Restart');
  await vi.waitFor(() => expect(install).toHaveBeenCalled());
});

test('an update that cannot be installed says why after a press, and a check that fails says nothing', async () => {
  let push: (status: UpdateStatus) => void = () => undefined;
  globalThis.quorvel = {
    updates: {
      status: async () => null,
      onStatus(hear: typeof push) {
        push = hear;
        return () => undefined;
      },
      install: async () => push({ state: 'error', message: 'Update failed. Try again later.' }),
    },
  } as never;
  const { default: UpdateChip } = await import('./UpdateChip.tsx');
  show(() => <UpdateChip />);
  await vi.waitFor(() => {
    push({ state: 'downloaded', version: '9.0.0' });
    expect(onScreen()).toContain('9.0.0 ready');
  });
  await press('Update');
  await see('Update failed. Try again later.');
  push({ state: 'checking' });
  await vi.waitFor(() => expect(onScreen()).toBe(''));
  push({ state: 'error', message: 'Update failed. Try again later.' });
  await wait(50);
  expect(onScreen()).toBe('');
});
