// @vitest-environment happy-dom
import { createElement } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type BadLine, badLine } from '#core/testing/badLine.ts';
import { closePage, openPage, signUp } from '#core/testing/page.ts';
import { drop, fill, leave, onScreen, press, see, show } from '#core/testing/screen.ts';
import { type LocalServer, startLocalServer } from '../../../localserver/server.ts';
import { ask, authenticatorCode } from '../../../localserver/testPerson.ts';

let server: LocalServer;
let line: BadLine;
beforeEach(async () => {
  server = await startLocalServer();
  line = await badLine(server);
  openPage(line);
  await signUp(server, 'maya');
});
afterEach(async () => {
  leave();
  await closePage(server);
  await line.close();
});

const open = async () => {
  const { MfaSettings } = await import('./MfaSettings.tsx');
  show(() => createElement(MfaSettings, { onSignOut: () => undefined }));
};
const secret = () => document.querySelector('code')?.textContent ?? '';

test('recovery codes that were lost with their answer are told of, and new ones offered', async () => {
  await open();
  await press('Set up authenticator');
  await see('Scan this QR code');
  const key = secret();
  // Phones drop the page while somebody is in the other app.
  drop();
  await open();
  await fill('Enter the 6-digit code from the app', authenticatorCode(key));
  line.loseAnswers();
  await press('Verify and enable');
  const { getAccessToken } = await import('#core/requests/session/tokens.ts');
  const isOn = async () =>
    (await ask(server, 'GET', '/api/me/mfa', undefined, getAccessToken() ?? '')).body.enabled;
  await vi.waitFor(async () => expect(await isOn()).toBe(true));
  line.mend();
  await see('Your recovery codes may have been replaced before you could see them.');
  expect(onScreen()).not.toMatch(/Set up authenticator|codes remain/);

  // Another page of the settings in between changes nothing.
  await open();
  await see('Your recovery codes may have been replaced before you could see them.');
  await fill('Authenticator code', authenticatorCode(key, Date.now() + 30_000));
  await press('Replace recovery codes');
  await see('Save these new codes.');
  expect(document.querySelectorAll('li')).toHaveLength(10);

  // They do not go by accident: another page leaves them, and closing the settings asks first.
  const { default: SettingsDialog } = await import('../SettingsDialog.tsx');
  const onClose = vi.fn();
  show(() => createElement(SettingsDialog, { page: 'account', onClose }));
  await see('These codes are shown only once.');
  await press('Close settings');
  await press('Not yet');
  await see('These codes are shown only once.');
  expect(onClose).not.toHaveBeenCalled();
  await press('Log out');
  await press('Not yet');
  const { useAuth } = await import('#core/session/auth.ts');
  expect(useAuth.getState().user).not.toBeNull();
  await press('Close settings');
  await press('I saved them');
  expect(onClose).toHaveBeenCalled();

  // Nor does what is half written elsewhere.
  const { askBeforeSignOut } = await import('#core/session/askBeforeSignOut.ts');
  const stopAsking = askBeforeSignOut(() => true);
  const { useRecoveryCodes } = await import('./recoveryCodes.ts');
  useRecoveryCodes.setState({ shown: ['porch-lamp'] });
  await press('I saved them — sign out');
  await see('Unsent messages and unsaved changes will be deleted.');
  expect(useAuth.getState().user).not.toBeNull();
  stopAsking();
});

/** Each change, made by the press of its button. */
test('recovery codes that come after the settings were closed are told of', async () => {
  const { useNews } = await import('#core/notifications/news.ts');
  await open();
  await press('Set up authenticator');
  await see('Scan this QR code');
  // As apps show it.
  const halves = authenticatorCode(secret()).replace(/^.../, '$& ');
  await fill('Enter the 6-digit code from the app', halves);
  line.hang();
  await press('Verify and enable');
  await see('Verifying…');
  leave();
  line.mend();
  await vi.waitFor(() => expect(useNews.getState().news?.title).toBe('You have new recovery codes'), 5_000);
  await open();
  await see('These codes are shown only once.');
  expect(document.querySelectorAll('li')).toHaveLength(10);
});

const changes = {
  async 'Update password'() {
    const { PasswordForm, usePasswordForm } = await import('./PasswordForm.tsx');
    show(() => createElement(PasswordForm, { form: usePasswordForm() }));
    await fill('Current password', 'porch-light');
    await fill('New password', 'garden-light');
    await fill('Confirm new password', 'garden-light');
  },
  async 'Disable MFA and sign out'() {
    const { api } = await import('#core/requests/api.ts');
    const { secret: key } = await api.beginMfaSetup();
    await api.completeMfaSetup(authenticatorCode(key));
    await open();
    await fill('Authenticator code', authenticatorCode(key, Date.now() + 30_000));
  },
};

test.each(['Update password', 'Disable MFA and sign out'] as const)(
  '"%s" ends the session by the server, not by the user: so their drafts stay',
  async button => {
    vi.spyOn(location, 'reload').mockReturnValue(undefined);
    await changes[button]();
    await press(button);
    const { useAuth } = await import('#core/session/auth.ts');
    await vi.waitFor(() => expect(useAuth.getState().status).toBe('unauthenticated'), 5_000);
    expect(useAuth.getState().error).toContain('Please sign in again.');
  },
);

test.each([
  [
    'Update password',
    'garden-light',
    'Your password may already have changed. Try logging in with the new one.',
    'Your password was changed. Please sign in again.',
  ],
  [
    'Disable MFA and sign out',
    'porch-light',
    'MFA may already be off.',
    'Your session expired. Please sign in again. MFA may already be off.',
  ],
] as const)(
  'somebody signed out by "%s" without an answer knows how to get in',
  async (button, password, doubt, told) => {
    vi.spyOn(location, 'reload').mockReturnValue(undefined);
    await changes[button]();
    line.loseAnswers();
    await press(button);
    const credentials = { userName: 'maya', password, trustedDeviceToken: null };
    const signIn = () => ask(server, 'POST', '/api/auth/login', credentials);
    // The server counts wrong tries.
    const patience = { interval: 300, timeout: 5_000 };
    await vi.waitFor(async () => expect((await signIn()).body).toHaveProperty('accessToken'), patience);
    line.mend();
    await see(`Cannot reach the Quorvel server. ${doubt}`);
    await press(button);
    const { useAuth } = await import('#core/session/auth.ts');
    await vi.waitFor(() => expect(useAuth.getState().error).toBe(told), 5_000);
  },
);
