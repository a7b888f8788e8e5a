// @vitest-environment happy-dom
import { createElement } from 'react';
import { expect, test, vi } from 'vitest';
import { click, fill, openPageForEach, render, waitForText } from '#core/testing/screen.ts';
import { getAuthenticatorCode } from '../../../localserver/testPerson.ts';

openPageForEach('maya');

/**
 * The component is imported when a test calls this, so its module isn't loaded before then.
 */
const openMfa = async () => {
  const { MfaSettings } = await import('./MfaSettings.tsx');
  render(() => createElement(MfaSettings));
};

test('setting up an authenticator shows recovery codes, which can be replaced later', async () => {
  await openMfa();
  await click('Set up authenticator');
  await waitForText('Scan this QR code');
  // The setup shows its secret as text in a `code` element. The test keeps it, because every later
  // code is computed from it.
  const key = document.querySelector('code')?.textContent ?? '';
  // Authenticator apps show the code in two halves.
  await fill('Enter the 6-digit code from the app', getAuthenticatorCode(key).replace(/^.../, '$& '));
  await click('Verify and enable');
  await waitForText('Save these recovery codes somewhere safe.');
  expect(document.querySelectorAll('li')).toHaveLength(10);

  await openMfa();
  // Authenticator codes normally change every 30 seconds. A time 30 seconds ahead therefore gives
  // the next code, not the one already used to enable MFA.
  await fill('Authenticator code', getAuthenticatorCode(key, Date.now() + 30_000));
  await click('Replace recovery codes');
  await waitForText('Save these new codes.');
  // The count covers the whole page. Ten again, not twenty, means the first list is no longer
  // shown beside the new one.
  expect(document.querySelectorAll('li')).toHaveLength(10);
});

/** For each button, opens its form and fills it in. */
const forms = {
  // Each key is also the exact text of the button, so the tests below can use one string to pick
  // the form and to click. `usePasswordForm` is a hook, so it is called inside the render
  // callback.
  async 'Update password'() {
    const { PasswordForm, usePasswordForm } = await import('./PasswordForm.tsx');
    render(() => createElement(PasswordForm, { form: usePasswordForm() }));
    await fill('Current password', 'porch-light');
    await fill('New password', 'garden-light');
    await fill('Confirm new password', 'garden-light');
  },
  // MFA has to be on before it can be disabled, so it is enabled through the API first, without
  // the setup screens.
  async 'Disable MFA and sign out'() {
    const { api } = await import('#core/requests/api.ts');
    const { secret: key } = await api.beginMfaSetup();
    await api.completeMfaSetup(getAuthenticatorCode(key));
    await openMfa();
    await fill('Authenticator code', getAuthenticatorCode(key, Date.now() + 30_000));
  },
};

test('a wrong password is refused with a reason, and the user stays signed in', async () => {
  await forms['Update password']();
  // Replaces only the current password. The new one and its confirmation still match, so they
  // can't be the reason for the refusal.
  await fill('Current password', 'back-door');
  await click('Update password');
  await waitForText('Your current password is incorrect.');
  const { useAuth } = await import('#core/session/auth.ts');
  expect(useAuth.getState().status).toBe('authenticated');
});

test.each(['Update password', 'Disable MFA and sign out'] as const)(
  'after "%s", the user is signed out',
  async button => {
    // The stub keeps a page reload from interfering with the test.
    vi.spyOn(location, 'reload').mockReturnValue(undefined);
    await forms[button]();
    await click(button);
    const { useAuth } = await import('#core/session/auth.ts');
    // Polls, because the sign-out may finish after the click has been handled.
    await vi.waitFor(() => expect(useAuth.getState().status).toBe('unauthenticated'));
  },
);
