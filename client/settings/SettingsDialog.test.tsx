// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { closeDialog, openDialog, useOpenDialogs } from '#core/navigation/screens.ts';
import { useToastMessage } from '#core/notifications/toastMessage.ts';
import { wouldLoseData } from '#core/platform/reloadApp.ts';
import { useAuth } from '#core/session/auth.ts';
import { click, getScreenText, render, unmount, waitForText } from '#core/testing/screen.ts';
import { useRecoveryCodes } from './account/recoveryCodes.ts';
import SettingsDialog from './SettingsDialog.tsx';

afterEach(unmount);

test('if the settings are already open, opening them again shows the requested page', async () => {
  useAuth.setState({ user: { id: 'maya', userName: 'maya', displayName: 'Maya' } as never });
  openDialog('settings', { page: 'keybinds' });
  render(() => <SettingsDialog {...useOpenDialogs(open => open.settings)} onClose={() => undefined} />);
  const isAt = (name: string) =>
    vi.waitFor(() => expect(document.querySelector('[aria-current="page"]')?.textContent).toBe(name));
  await isAt('Keybinds');
  openDialog('settings', { page: 'layout' });
  await isAt('Layout');
  await click('Performance');
  await isAt('Performance');
  openDialog('settings', { page: 'layout' });
  await isAt('Layout');
});

test('closing the settings keeps unsaved recovery codes, but cancels the log-out that asked about them', async () => {
  useAuth.setState({ user: { id: 'maya', userName: 'maya', displayName: 'Maya' } as never });
  const logout = vi.fn(async () => undefined);
  useAuth.setState({ logout });
  useRecoveryCodes.setState({ shown: ['porch-lamp'] });
  openDialog('settings', { page: 'layout' });
  render(() => {
    const settings = useOpenDialogs(open => open.settings);
    return settings && <SettingsDialog {...settings} onClose={() => undefined} />;
  });
  await click('Log out');
  await waitForText('Have you saved your recovery codes?');
  // A notification that opens another screen also closes the settings like this.
  closeDialog('settings');
  await vi.waitFor(() =>
    expect(useToastMessage.getState().message?.title).toBe('You have new recovery codes'),
  );
  expect(wouldLoseData()).toBe(true);

  openDialog('settings', { page: 'account' });
  await waitForText('porch-lamp');
  expect(getScreenText()).not.toContain('Have you saved your recovery codes?');
  useRecoveryCodes.setState({ shown: null });
  expect(wouldLoseData()).toBe(false);
});
