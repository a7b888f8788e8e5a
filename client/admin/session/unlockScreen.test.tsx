// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import type { AdminStatus } from '#contract/installation/adminRecords.ts';
import { delayRequests, intercept } from '#core/testing/page.ts';
import { click, fill, findField, openPageForEach, render, unmount } from '#core/testing/screen.ts';
import { getAuthenticatorCode } from '../../../localserver/testPerson.ts';

openPageForEach('maya');

test('keeps a code that is typed while the previous one is being refused', async () => {
  const { UnlockScreen } = await import('./UnlockScreen.tsx');
  const unlock = delayRequests('/api/admin/unlock');
  const nothing = () => undefined;
  const status = { mfaEnabled: true } as AdminStatus;
  render(() => <UnlockScreen status={status} note="" onUnlocked={nothing} onOpenSecurity={nothing} />);
  await fill('Password', 'porch-light');
  await fill('Authenticator code', '000000');
  await click('Unlock');
  // Waits until the first code is on its way, so the next one is typed while the answer is held
  // back.
  await vi.waitFor(() => expect(unlock.sent).toHaveBeenCalled());
  await fill('Authenticator code', '111111');
  unlock.release();
  // The alert shows that the refusal has been handled. The field is cleared before the error is
  // passed on, so a wrongly removed code would be missing by now.
  await vi.waitFor(() => expect(document.querySelector('[role=alert]')).not.toBeNull());
  expect((await findField('Authenticator code')).value).toBe('111111');
});

test('locks the console again if it was closed while being unlocked', async () => {
  const { api } = await import('#core/requests/api.ts');
  const { adminApi } = await import('../adminApi.ts');
  const { default: AdminConsole } = await import('../AdminConsole.tsx');
  const { secret } = await api.beginMfaSetup();
  await api.completeMfaSetup(getAuthenticatorCode(secret));
  let token = '';
  let answer: (() => void) | undefined;
  // Lets the request through and reads the token, but keeps the response from the page until
  // `answer` is called. The session therefore exists before the console knows of it.
  intercept('/api/admin/unlock', async send => {
    const unlocked = await (await send()).json();
    token = unlocked.token;
    await new Promise<void>(resolve => {
      answer = resolve;
    });
    return Response.json(unlocked);
  });
  render(() => <AdminConsole onClose={() => undefined} />);
  await fill('Password', 'porch-light');
  // Thirty seconds ahead gives the next code, because the current one was used to complete the
  // setup and a code works only once.
  await fill('Authenticator code', getAuthenticatorCode(secret, Date.now() + 30_000));
  await click('Unlock');
  await vi.waitFor(() => expect(answer).toBeDefined());
  // Proves that the token works before the console closes. Otherwise the rejection at the end
  // could have another cause.
  await adminApi.adminOverview(token);
  unmount();
  answer?.();
  // Repeats the request until it fails, because the lock is a separate request that is sent only
  // after the delayed response arrives.
  await vi.waitFor(() => expect(adminApi.adminOverview(token)).rejects.toThrow());
});
