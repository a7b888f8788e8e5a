// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { openDialog, useOpenDialogs } from '#core/navigation/screens.ts';
import { useAuth } from '#core/session/auth.ts';
import { leave, press, show } from '#core/testing/screen.ts';
import SettingsDialog from './SettingsDialog.tsx';

afterEach(leave);

test('opening the settings again leads to the page that was asked for', async () => {
  useAuth.setState({ user: { id: 'maya', userName: 'maya', displayName: 'Maya' } as never });
  openDialog('settings', { page: 'keybinds' });
  show(() => <SettingsDialog {...useOpenDialogs(open => open.settings)} onClose={() => undefined} />);
  const isAt = (name: string) =>
    vi.waitFor(() => expect(document.querySelector('[aria-current="page"]')?.textContent).toBe(name));
  await isAt('Keybinds');
  openDialog('settings', { page: 'layout' });
  await isAt('Layout');
  await press('Performance');
  await isAt('Performance');
  openDialog('settings', { page: 'layout' });
  await isAt('Layout');
});
