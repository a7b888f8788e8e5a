// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createFaultyConnection, type FaultyConnection } from '#core/testing/faultyConnection.ts';
import { closePage, intercept, openPage } from '#core/testing/page.ts';
import { click, fill, render, unmount, waitForText } from '#core/testing/screen.ts';
import { type LocalServer, startLocalServer } from '../../localserver/server.ts';
import { getNewestCode, inviteFriend, type Person, sendRequest } from '../../localserver/testPerson.ts';

/**
 * All three are new for each test, so the tests can register the same username again and again.
 */
let server: LocalServer;
let connection: FaultyConnection;
let sam: Person;
// The page talks to the server through the faulty connection, while Sam uses the server directly.
// His requests therefore work even when the page's connection fails.
beforeEach(async () => {
  server = await startLocalServer();
  connection = await createFaultyConnection(server);
  sam = await inviteFriend(server, 'sam', '');
  openPage(connection);
  vi.spyOn(location, 'reload').mockReturnValue(undefined);
  await render((await import('./AuthScreen.tsx')).default);
});
afterEach(async () => {
  unmount();
  await closePage(server);
  await connection.close();
});

/**
 * Reads the store anew on each call, so it can be polled until the sign-in is complete.
 */
const user = async () => (await import('#core/session/auth.ts')).useAuth.getState().user;
const newInvite = async () => (await sam.request('POST', '/api/invites')).body.code;

/** Presses the button and loses the server's response. Waits until the account exists. */
async function loseAnswer(button: string) {
  // Must match what `fillForm` types, because a successful login is the proof that the account
  // exists.
  const credentials = { userName: 'maya', password: 'porch-light', trustedDeviceToken: null };
  connection.loseAnswers();
  await click(button);
  // Asks the server directly, past the broken connection. Mending it before the account exists
  // could let the answer through.
  await vi.waitFor(async () =>
    expect((await sendRequest(server, 'POST', '/api/auth/login', credentials)).body).toHaveProperty(
      'accessToken',
    ),
  );
  connection.mend();
  await waitForText('Cannot reach the Quorvel server.');
}

/** Presses the form's button, which has the same name as a tab. */
async function submit() {
  await waitForText('Create your account');
  document.querySelector<HTMLElement>('form [type=submit]')?.click();
}

/**
 * An empty invite code turns the sign-up into a request for access.
 */
async function fillForm(inviteCode: string) {
  await click('Create account');
  await fill('Invite code (optional)', inviteCode);
  await fill('Username', 'maya');
  await fill('Email', 'maya@example.org');
  await fill('Password', 'porch-light');
}

// The server has created the account, but the page doesn't know it. Both ways on from the expired
// sign-up must end in that account.
test.each(['Verify & create account', 'Start over'])(
  '"%s" lets the user in if the last response of their sign-up was lost',
  async next => {
    await fillForm(await newInvite());
    await submit();
    await waitForText('We emailed a code');
    await fill('Verification code', getNewestCode(server));
    await loseAnswer('Verify & create account');
    await click('Resend code');
    await waitForText('This sign-up has expired.');
    await click(next);
    // "Start over" only leads back to the filled form, which has to be sent again.
    if (next === 'Start over') await submit();
    await vi.waitFor(async () => expect((await user())?.userName).toBe('maya'));
  },
);

test('lets the user in immediately if the browser has repeated the last request of a sign-up by itself', async () => {
  await fillForm(await newInvite());
  await submit();
  await waitForText('We emailed a code');
  await fill('Verification code', getNewestCode(server));
  // Sends the request twice, one after the other, and passes on only the second response. The page
  // thus sees what the server says about a sign-up that is already complete.
  intercept('/api/auth/verify-registration', async send => {
    await send();
    return send();
  });
  await click('Verify & create account');
  await vi.waitFor(async () => expect((await user())?.userName).toBe('maya'));
});

test('an invite lets the user in if the response to its first use was lost, and an invalid one still shows an error', async () => {
  await fillForm('');
  await click('Request access');
  await waitForText('We emailed a code');
  await fill('Verification code', getNewestCode(server));
  await click('Verify & send request');
  await waitForText('Your request to join is waiting for approval.');
  // With the connection cut, even a wrong code must be reported as a connection problem. Only the
  // server can call it invalid, which it does after the mend.
  connection.cut();
  await fill('Invite code', 'nonsense');
  await click('Use invite code');
  await waitForText('Cannot reach the Quorvel server.');
  connection.mend();
  await click('Use invite code');
  await waitForText("That invite code isn't valid.");

  await fill('Invite code', await newInvite());
  await loseAnswer('Use invite code');
  // The invite was used up by the request whose answer was lost. Using it again must sign in its
  // owner, not fail.
  await click('Use invite code');
  await vi.waitFor(async () => expect((await user())?.userName).toBe('maya'));
});
