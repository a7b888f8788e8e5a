// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import type { AdminStatus } from '#contract/installation/adminRecords.ts';
import { holdBack, intercept } from '#core/testing/page.ts';
import { eachOnPageOf, fieldOf, fill, leave, press, show } from '#core/testing/screen.ts';
import { authenticatorCode } from '../../../localserver/testPerson.ts';

eachOnPageOf('maya');

test('keeps the next code, typed while the previous one is being refused', async () => {
  const { UnlockScreen } = await import('./UnlockScreen.tsx');
  const unlock = holdBack('/api/admin/unlock');
  const nothing = () => undefined;
  const status = { mfaEnabled: true } as AdminStatus;
  show(() => <UnlockScreen status={status} note="" onUnlocked={nothing} onOpenSecurity={nothing} />);
  await fill('Password', 'porch-light');
  await fill('Authenticator code', '000000');
  await press('Unlock');
  await vi.waitFor(() => expect(unlock.sent).toHaveBeenCalled());
  await fill('Authenticator code', '111111');
  unlock.letGo();
  await vi.waitFor(() => expect(document.querySelector('[role=alert]')).not.toBeNull());
  expect((await fieldOf('Authenticator code')).value).toBe('111111');
});

test('locks the console again if it was closed while being unlocked', async () => {
  const { api } = await import('#core/requests/api.ts');
  const { adminApi } = await import('../adminApi.ts');
  const { default: AdminConsole } = await import('../AdminConsole.tsx');
  const { secret } = await api.beginMfaSetup();
  await api.completeMfaSetup(authenticatorCode(secret));
  let token = '';
  let answer: (() => void) | undefined;
  intercept('/api/admin/unlock', async send => {
    const unlocked = await (await send()).json();
    token = unlocked.token;
    await new Promise<void>(resolve => {
      answer = resolve;
    });
    return Response.json(unlocked);
  });
  show(() => <AdminConsole onClose={() => undefined} />);
  await fill('Password', 'porch-light');
  await fill('Authenticator code', authenticatorCode(secret, Date.now() + 30_000));
  await press('Unlock');
  await vi.waitFor(() => expect(answer).toBeDefined());
  await adminApi.adminOverview(token);
  leave();
  answer?.();
  await vi.waitFor(() => expect(adminApi.adminOverview(token)).rejects.toThrow());
});
