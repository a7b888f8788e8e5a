// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { openDialog, useOpenDialogs } from '#core/navigation/screens.ts';
import { useAuth } from '#core/session/auth.ts';
import { click, render, unmount } from '#core/testing/screen.ts';
import SettingsDialog from './SettingsDialog.tsx';

afterEach(unmount);

test('if the settings are already open, opening them again shows the requested page', async () => {
  // Without a user, the dialog renders nothing. The cast permits a user with only these fields.
  useAuth.setState({ user: { id: 'maya', userName: 'maya', displayName: 'Maya' } as never });
  openDialog('settings', { page: 'keybinds' });
  // The dialog stays mounted throughout, so later requests can't rely on its initial state.
  render(() => <SettingsDialog {...useOpenDialogs(open => open.settings)} onClose={() => undefined} />);
  const isAt = (name: string) =>
    vi.waitFor(() => expect(document.querySelector('[aria-current="page"]')?.textContent).toBe(name));
  await isAt('Keybinds');
  openDialog('settings', { page: 'layout' });
  await isAt('Layout');
  await click('Performance');
  await isAt('Performance');
  // Requests the same page as last time, so comparing page names alone would leave the dialog at
  // Performance.
  openDialog('settings', { page: 'layout' });
  await isAt('Layout');
});
