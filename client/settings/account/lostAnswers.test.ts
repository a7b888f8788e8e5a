// @vitest-environment happy-dom
import { createElement } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createFaultyConnection, type FaultyConnection } from '#core/testing/faultyConnection.ts';
import { closePage, openPage, signUp } from '#core/testing/page.ts';
import { click, fill, getScreenText, render, unmount, waitForText } from '#core/testing/screen.ts';
import { type LocalServer, startLocalServer } from '../../../localserver/server.ts';
import { getAuthenticatorCode, sendRequest } from '../../../localserver/testPerson.ts';

let server: LocalServer;
let connection: FaultyConnection;
// The page talks to the server through connection, which can be told to lose answers, while the
// tests can still reach server directly.
beforeEach(async () => {
  server = await startLocalServer();
  connection = await createFaultyConnection(server);
  openPage(connection);
  await signUp(server, 'maya');
});
afterEach(async () => {
  unmount();
  await closePage(server);
  await connection.close();
});

const open = async () => {
  const { MfaSettings } = await import('./MfaSettings.tsx');
  render(() => createElement(MfaSettings));
};
/**
 * The setup key is read from the first code element, which SetupForm renders. Without one the
 * result is empty.
 */
const secret = () => document.querySelector('code')?.textContent ?? '';

// Follows a setup that succeeds on the server while the page never receives the codes. The page
// must then say so, must not claim that MFA is off or how many codes remain, and must still be
// able to get new codes.
test('recovery codes whose response was lost can be replaced', async () => {
  await open();
  await click('Set up authenticator');
  await waitForText('Scan this QR code');
  // Kept now, because the form with the key is gone once MFA is on.
  const key = secret();
  // Authenticator apps show the code in two halves.
  const halves = getAuthenticatorCode(key).replace(/^.../, '$& ');
  await fill('Enter the 6-digit code from the app', halves);
  connection.loseAnswers();
  await click('Verify and enable');
  const { getAccessToken } = await import('#core/requests/session/tokens.ts');
  // Asks the server directly, past the faulty connection, because the page can't learn the result
  // while answers are lost.
  const isOn = async () =>
    (await sendRequest(server, 'GET', '/api/me/mfa', undefined, getAccessToken() ?? '')).body.enabled;
  await vi.waitFor(async () => expect(await isOn()).toBe(true));
  connection.mend();
  await waitForText('Your recovery codes may have been replaced before you could see them.');
  expect(getScreenText()).not.toMatch(/Set up authenticator|codes remain/);

  // The notice is still there after another page of the settings was open.
  await open();
  await waitForText('Your recovery codes may have been replaced before you could see them.');
  // The code for 30 seconds ahead belongs to the next time step, so it is not the one that was
  // used to enable MFA.
  await fill('Authenticator code', getAuthenticatorCode(key, Date.now() + 30_000));
  await click('Replace recovery codes');
  await waitForText('Save these new codes.');
  expect(document.querySelectorAll('li')).toHaveLength(10);
});

/** For each button, opens its form and fills it in. */
const changes = {
  // The new password passes the length check and matches its confirmation, so the request is
  // really sent.
  async 'Update password'() {
    const { PasswordForm, usePasswordForm } = await import('./PasswordForm.tsx');
    render(() => createElement(PasswordForm, { form: usePasswordForm() }));
    await fill('Current password', 'porch-light');
    await fill('New password', 'garden-light');
    await fill('Confirm new password', 'garden-light');
  },
  // Enables MFA through the API first, so that the section opens with the controls for disabling
  // it.
  async 'Disable MFA and sign out'() {
    const { api } = await import('#core/requests/api.ts');
    const { secret: key } = await api.beginMfaSetup();
    await api.completeMfaSetup(getAuthenticatorCode(key));
    await open();
    await fill('Authenticator code', getAuthenticatorCode(key, Date.now() + 30_000));
  },
};

test.each(['Update password', 'Disable MFA and sign out'] as const)(
  'after "%s", the user is signed out and asked to sign in again',
  async button => {
    // Replaced so that a reload can't take the page away during the test.
    vi.spyOn(location, 'reload').mockReturnValue(undefined);
    await changes[button]();
    await click(button);
    const { useAuth } = await import('#core/session/auth.ts');
    await vi.waitFor(() => expect(useAuth.getState().status).toBe('unauthenticated'));
    expect(useAuth.getState().error).toContain('Please sign in again.');
  },
);

test.each([
  [
    'Update password',
    'garden-light',
    "Your password may already have changed. If the old one doesn't work, use the new one.",
  ],
  ['Disable MFA and sign out', 'porch-light', 'MFA may already be off.'],
] as const)(
  'if the response to "%s" is lost, the form and then the sign-in page explain what may have changed',
  async (button, password, notice) => {
    vi.spyOn(location, 'reload').mockReturnValue(undefined);
    await changes[button]();
    connection.loseAnswers();
    await click(button);
    // The password is the one that should work afterwards: the new one after a password change,
    // the old one after disabling MFA.
    const credentials = { userName: 'maya', password, trustedDeviceToken: null };
    const signIn = () => sendRequest(server, 'POST', '/api/auth/login', credentials);
    // The server counts failed attempts, so there is a pause between them.
    const retryOptions = { interval: 300, timeout: 5_000 };
    // An access token shows that the change took effect on the server although its response was
    // lost.
    await vi.waitFor(async () => expect((await signIn()).body).toHaveProperty('accessToken'), retryOptions);
    connection.mend();
    await waitForText(`Cannot reach the Quorvel server. ${notice}`);
    // The second click goes over the mended connection, and the ended session then leads to the
    // sign-in text. The notice must be carried over into it.
    await click(button);
    const { useAuth } = await import('#core/session/auth.ts');
    const signInText = `Your session expired. Please sign in again. ${notice}`;
    await vi.waitFor(() => expect(useAuth.getState().error).toBe(signInText));
  },
);
