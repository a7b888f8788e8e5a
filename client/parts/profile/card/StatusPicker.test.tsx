// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { closePage, openPageOf } from '#core/testing/page.ts';
import { click, render, unmount, waitForText } from '#core/testing/screen.ts';

// Runs the picker against a test server: one change that succeeds, then one that is made to fail.
test('changes the status of the user, and shows the error if that fails', async () => {
  const server = await openPageOf('maya');
  const { Failure, UNREACHABLE_TEXT } = await import('#core/requests/failure.ts');
  const { getHub, startHub } = await import('#core/hub/chatHub.ts');
  const { usePresence } = await import('#core/people/presence.ts');
  const { useAuth } = await import('#core/session/auth.ts');
  const { StatusPicker } = await import('./StatusPicker.tsx');
  const stop = usePresence.getState().start();
  await startHub();
  render(StatusPicker);
  await waitForText('Online');

  document.querySelector<HTMLElement>('[aria-haspopup]')?.click();
  await click('Busy');
  // The open menu also contains the word "Busy". Waiting until it has closed makes the next check
  // find the label on the button instead.
  await vi.waitFor(() => expect(document.querySelector('[role=menu]')).toBeNull());
  await waitForText('Busy');
  // The option labelled "Busy" is stored as `dnd`.
  await vi.waitFor(() => expect(useAuth.getState().user?.status).toBe('dnd'));

  // Rejects only the next call to the hub, which is the change to "Idle" below.
  vi.spyOn(getHub(), 'invoke').mockRejectedValueOnce(new Failure('unknown', UNREACHABLE_TEXT));
  document.querySelector<HTMLElement>('[aria-haspopup]')?.click();
  await click('Idle');
  await waitForText('Cannot reach the Quorvel server.');
  // The failed change must leave the earlier status in place.
  expect(useAuth.getState().user?.status).toBe('dnd');

  unmount();
  stop();
  await closePage(server);
});
