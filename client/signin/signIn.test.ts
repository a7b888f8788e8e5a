// @vitest-environment happy-dom
import { afterAll, afterEach, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { intercept, openPage, signUp } from '#core/testing/page.ts';
import { click, dropPage, fill, getScreenText, render, unmount, waitForText } from '#core/testing/screen.ts';
import { type LocalServer, startLocalServer } from '../../localserver/server.ts';
import { getNewestCode } from '../../localserver/testPerson.ts';
import { getRegistrationDetails } from './registration.ts';

/**
 * One server serves all tests here, so accounts outlast a test. Maya's account and new password
 * from the reset test are needed again further down.
 */
let server: LocalServer;
beforeAll(async () => {
  server = await startLocalServer();
  openPage(server);
  vi.spyOn(location, 'reload').mockReturnValue(undefined);
});
// Removes the stubbed desktop bridge, so that the next test starts as an ordinary browser.
afterEach(() => {
  unmount();
  vi.unstubAllGlobals();
});
afterAll(() => server.close());

const openCard = async () => render((await import('./AuthScreen.tsx')).default);

/**
 * Starts a Google sign-in in the desktop app. Returns the address that the browser opens, and a function that redirects
 * from the browser to the app.
 */
async function startWithGoogle(before?: () => Promise<void>) {
  // Does nothing until the app subscribes to deep links; then it becomes the app's own callback.
  let comeBack = (_address: string): void => undefined;
  const on = vi.fn((callback: typeof comeBack) => {
    comeBack = callback;
    return () => undefined;
  });
  // Must be in place before the card renders, because the card looks for `deepLink` to decide
  // whether the browser can bring the user back.
  vi.stubGlobal('quorvel', { deepLink: { on } });
  // No window opens. The address is read from the recorded call instead.
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  intercept('/api/auth/google/config', async () => Response.json({ enabled: true }));
  await openCard();
  // Runs while the login form is still open, so a test can type something there first.
  await before?.();
  await click('Continue with Google');
  await waitForText('We’ll bring you back here automatically.');
  await waitForText('Enter the code instead');
  // Before the app has subscribed, `comeBack` would still be the empty function and the redirect
  // would be lost.
  await vi.waitFor(() => expect(on).toHaveBeenCalled());
  const address = new URL(String(open.mock.lastCall?.[0]));
  return {
    address,
    // Uses the state from the opened address unless a test passes another one, so a plain call is
    // a genuine return and any other state a foreign one.
    comeBack: (state = address.searchParams.get('state')) =>
      comeBack(`quorvel://google?state=${state}&code=246810`),
  };
}

// A blank invite such as ' ' counts as none, so the note goes along; with 'LAMP ' it is dropped.
// The password keeps its spaces, because they may be part of it, while the other typed texts are
// trimmed. The two codes must not appear in the result.
test('sends a note only with a request for access', () => {
  const typed = { userName: ' ines', password: ' a b ', displayName: '', email: 'ines@porch.example ' };
  const rest = { note: ' Maya sent me ', website: '', mfaCode: '', code: '' };
  const details = (inviteCode: string) => getRegistrationDetails({ ...typed, ...rest, inviteCode });
  const sent = { ...typed, userName: 'ines', email: 'ines@porch.example', website: '' };
  expect(details(' ')).toEqual({ ...sent, inviteCode: '', note: 'Maya sent me' });
  expect(details('LAMP ')).toEqual({ ...sent, inviteCode: 'LAMP', note: '' });
});

test('after a Google sign-in in the browser, a new user returns to the desktop app, which asks for an invite', async () => {
  const complete = intercept('/api/auth/google/complete', async () =>
    Response.json({ needsInvite: true, email: 'kofi@mail.example', suggestedUserName: 'kofi' }),
  );
  const { address, comeBack } = await startWithGoogle();
  expect(address.pathname).toBe('/api/auth/google/start');
  // The state is 32 random bytes in hexadecimal, hence 64 digits.
  expect(address.search).toMatch(/^\?state=[\da-f]{64}&app=1$/);
  // The browser returns the code by itself, so there must be no button for a typed one.
  expect(getScreenText()).not.toContain('Continue');

  // A redirect with a foreign state must not reach the server. The next call, with the right
  // state, shows that the app was still listening.
  comeBack('somebody-elses');
  expect(complete).not.toHaveBeenCalled();
  comeBack();
  await waitForText('No Quorvel account uses kofi@mail.example yet. Enter an invite code to create one.');
  await waitForText('Create your account for kofi@mail.example.');
});

// There is no desktop bridge here, so the code has to be typed. After the page is dropped, the
// stored state must open the code form again. The server's refusal is enough to show that the code
// was sent.
test('the code from the Google page can be entered even if the phone has closed this page in the meantime', async () => {
  vi.spyOn(window, 'open').mockReturnValue(null);
  intercept('/api/auth/google/config', async () => Response.json({ enabled: true }));
  intercept('/api/auth/google/complete', async () => Response.json({ error: 'Too late.' }, { status: 400 }));
  await openCard();
  await click('Continue with Google');
  await fill('Code from your browser', '246');
  dropPage();
  await openCard();
  await fill('Code from your browser', '246810');
  await click('Continue');
  await waitForText('Too late.');
  await click('Back to log in');
});

test('the second factor after a Google sign-in does not contact Google again', async () => {
  const complete = intercept('/api/auth/google/complete', async () =>
    Response.json({ mfaRequired: true, challengeToken: 'challenge' }),
  );
  const verify = intercept('/api/auth/mfa/verify', async () =>
    Response.json({ error: 'That code is wrong.' }, { status: 400 }),
  );
  const { comeBack } = await startWithGoogle();
  // Some systems pass on the same address twice.
  comeBack();
  comeBack();
  const { api } = await import('#core/requests/api.ts');
  const sent = vi.spyOn(api, 'completeMfaLogin');
  // Authenticator apps show codes with a space.
  await fill('Authenticator or recovery code', '000 000');
  await click('Verify code');
  await waitForText('That code is wrong.');
  // The space is removed before sending. The spy still calls the real method, so the intercepted
  // response arrives as well.
  expect(sent).toHaveBeenCalledWith('challenge', '000000', true);
  // One call each: the repeated address did not redeem the Google code again, and neither did the
  // second factor.
  expect([complete, verify].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);

  await click('Cancel MFA sign-in');
  await waitForText('Your room, your people, your night.');
  expect(getScreenText()).not.toContain('That code is wrong.');
});

test('still asks for the second factor after the phone has closed the page', async () => {
  intercept('/api/auth/login', async () => Response.json({ mfaRequired: true, challengeToken: 'challenge' }));
  const { useAuth } = await import('#core/session/auth.ts');
  await openCard();
  // Signs in through the store, not the form. The card switches by itself, because a pending
  // challenge in the store takes precedence over the chosen form.
  await useAuth.getState().login('maya', 'porch-light');
  await waitForText('Verify it’s you.');
  dropPage();
  openPage(server);
  await openCard();
  await waitForText('Verify it’s you.');

  // Cancelling must also forget the stored challenge. Otherwise it would come back when the page
  // opens again.
  await click('Cancel MFA sign-in');
  dropPage();
  openPage(server);
  await openCard();
  await waitForText('Your room, your people, your night.');
});

test('the desktop app no longer asks for the second factor of a sign-in from the day before', async () => {
  intercept('/api/auth/login', async () => Response.json({ mfaRequired: true, challengeToken: 'challenge' }));
  vi.stubGlobal('quorvel', { app: {} });
  const { useAuth } = await import('#core/session/auth.ts');
  await openCard();
  await useAuth.getState().login('maya', 'porch-light');
  await waitForText('Verify it’s you.');
  dropPage();
  // Moves the clock ahead by 24 hours. Without fake timers this changes only the date, so the
  // waiting helpers keep working.
  vi.setSystemTime(Date.now() + 86_400_000);
  // Restores the clock even if the test fails, so that later tests don't run a day ahead.
  onTestFinished(() => void vi.useRealTimers());
  openPage(server);
  await openCard();
  await waitForText('Your room, your people, your night.');
});

test('says that the password was reset, even if signing in afterwards fails', async () => {
  await signUp(server, 'maya');
  const { useAuth } = await import('#core/session/auth.ts');
  await useAuth.getState().logout();

  await openCard();
  await click('Forgot password?');
  await fill('Username', 'maya');
  await click('Send reset code');
  await waitForText('a code is on its way');
  // The phone closes the page while Maya reads her e-mail.
  dropPage();
  // The username was stored when the code was requested, so the card opens on the reset form and
  // only the code and password are missing.
  await openCard();
  await fill('Reset code', getNewestCode(server));
  await fill('New password', 'a-new-lamp');
  // Set up just before the reset, so that the reset itself succeeds and only the login that
  // follows it fails.
  intercept('/api/auth/login', async () => Response.json({ error: 'Too many tries.' }, { status: 429 }));
  await click('Reset password');
  await waitForText('Password reset. You can log in now.');
  expect(getScreenText()).not.toContain('Too many tries.');

  vi.unstubAllGlobals();
  // Shows that the server really has the new password, and not only that the card says so.
  expect(await useAuth.getState().login('maya', 'a-new-lamp')).toBe(true);
});

test('an invalid invite after a Google sign-in does not sign in with a password that the browser has filled in', async () => {
  const { useAuth } = await import('#core/session/auth.ts');
  await useAuth.getState().logout();
  intercept('/api/auth/google/complete', async () =>
    Response.json({ awaitingApproval: true, requestToken: 'waiting' }),
  );
  // These are Maya's valid credentials from the test before. If the card fell back on them after
  // the bad invite, she would be signed in and the check for null would fail.
  const { comeBack } = await startWithGoogle(async () => {
    await fill('Username', 'maya');
    await fill('Password', 'a-new-lamp');
  });
  comeBack();
  await waitForText('Your request to join is waiting for approval.');
  await fill('Invite code', 'nonsense');
  await click('Use invite code');
  await waitForText("That invite code isn't valid.");
  expect(useAuth.getState().user).toBeNull();
  // Also gives up the waiting request, which would otherwise keep replacing the other forms.
  await click('Back to log in');
});

test.each([
  ['a reset code', () => Response.json({ message: 'A code is on its way.' })],
  ['a failure', () => Response.json({ error: 'No.' }, { status: 500 })],
])('%s that arrives after the user has opened another form does not change that form', async (_, late) => {
  // Holds back the response until the test calls this. The function is set when the request
  // arrives, which is why the test waits for `asked` first.
  let answer = (_answer: Response): void => undefined;
  intercept('/api/auth/google/config', async () => Response.json({ enabled: true }));
  const asked = intercept('/api/auth/forgot', () => {
    return new Promise(resolve => {
      answer = resolve;
    });
  });
  await openCard();
  await click('Forgot password?');
  await fill('Username', 'maya');
  await click('Send reset code');
  await vi.waitFor(() => expect(asked).toHaveBeenCalled());
  await click('Back to log in');
  await fill('Password', 'half-typ');
  const before = getScreenText();
  answer(late());
  // Nothing is expected to change, so there is no text to wait for. The pause gives the late
  // answer time to do harm.
  await new Promise(resolve => setTimeout(resolve, 50));
  expect(getScreenText()).toBe(before);
  // What is typed in a field isn't part of the screen text, so it is checked separately.
  expect(document.querySelector<HTMLInputElement>('input[type=password]')?.value).toBe('half-typ');
});
