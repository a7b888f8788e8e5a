// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { closePage, openPageOf } from '#core/testing/page.ts';
import { leave, press, see, show } from '#core/testing/screen.ts';

test('changes how others see the user, and shows why if that fails', async () => {
  const server = await openPageOf('maya');
  const { Failure, UNREACHABLE } = await import('#core/requests/failure.ts');
  const { getHub, startHub } = await import('#core/hub/chatHub.ts');
  const { usePresence } = await import('#core/people/presence.ts');
  const { useAuth } = await import('#core/session/auth.ts');
  const { StatusPicker } = await import('./StatusPicker.tsx');
  const stop = usePresence.getState().start();
  await startHub();
  show(StatusPicker);
  await see('Online');

  document.querySelector<HTMLElement>('[aria-haspopup]')?.click();
  await press('Busy');
  await vi.waitFor(() => expect(document.querySelector('[role=menu]')).toBeNull());
  await see('Busy');
  await vi.waitFor(() => expect(useAuth.getState().user?.status).toBe('dnd'));

  vi.spyOn(getHub(), 'invoke').mockRejectedValueOnce(new Failure('unknown', UNREACHABLE));
  document.querySelector<HTMLElement>('[aria-haspopup]')?.click();
  await press('Idle');
  await see('Cannot reach the Quorvel server.');
  expect(useAuth.getState().user?.status).toBe('dnd');

  leave();
  stop();
  await closePage(server);
});
