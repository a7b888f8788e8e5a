// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type BadLine, badLine } from '#core/testing/badLine.ts';
import { closePage, intercept, openPage } from '#core/testing/page.ts';
import { fill, leave, press, see, show } from '#core/testing/screen.ts';
import { type LocalServer, startLocalServer } from '../../localserver/server.ts';
import { ask, inviteFriend, newestCode, type Person } from '../../localserver/testPerson.ts';

let server: LocalServer;
let line: BadLine;
let sam: Person;
beforeEach(async () => {
  server = await startLocalServer();
  line = await badLine(server);
  sam = await inviteFriend(server, 'sam', '');
  openPage(line);
  vi.spyOn(location, 'reload').mockReturnValue(undefined);
  await show((await import('./AuthScreen.tsx')).default);
});
afterEach(async () => {
  leave();
  await closePage(server);
  await line.close();
});

const user = async () => (await import('#core/session/auth.ts')).useAuth.getState().user;
const newInvite = async () => (await sam.ask('POST', '/api/invites')).body.code;

/** Presses the button, and loses the answer to what the server then does: Maya has got in. */
async function loseAnswer(button: string) {
  const credentials = { userName: 'maya', password: 'porch-light', trustedDeviceToken: null };
  line.loseAnswers();
  await press(button);
  await vi.waitFor(async () =>
    expect((await ask(server, 'POST', '/api/auth/login', credentials)).body).toHaveProperty('accessToken'),
  );
  line.mend();
  await see('Cannot reach the Quorvel server.');
}

/** The button has the name of a tab. */
async function submit() {
  await see('Create your account');
  document.querySelector<HTMLElement>('form [type=submit]')?.click();
}

async function fillForm(inviteCode: string) {
  await press('Create account');
  await fill('Invite code (optional)', inviteCode);
  await fill('Username', 'maya');
  await fill('Email', 'maya@example.org');
  await fill('Password', 'porch-light');
}

test.each(['Verify & create account', 'Start over'])(
  'a sign-up whose last answer got lost lets its owner in with "%s"',
  async next => {
    await fillForm(await newInvite());
    await submit();
    await see('We emailed a code');
    await fill('Verification code', newestCode(server));
    await loseAnswer('Verify & create account');
    await press('Resend code');
    await see('This sign-up has expired.');
    await press(next);
    if (next === 'Start over') await submit();
    await vi.waitFor(async () => expect((await user())?.userName).toBe('maya'));
  },
);

test('a sign-up whose last request the browser has made again by itself lets its owner in at once', async () => {
  await fillForm(await newInvite());
  await submit();
  await see('We emailed a code');
  await fill('Verification code', newestCode(server));
  intercept('/api/auth/verify-registration', async send => {
    await send();
    return send();
  });
  await press('Verify & create account');
  await vi.waitFor(async () => expect((await user())?.userName).toBe('maya'));
});

test('an invite taken by a try without an answer lets its owner in; one that was never good still says so', async () => {
  await fillForm('');
  await press('Request access');
  await see('We emailed a code');
  await fill('Verification code', newestCode(server));
  await press('Verify & send request');
  await see('Your request to join is waiting for approval.');
  line.cut();
  await fill('Invite code', 'nonsense');
  await press('Use invite code');
  await see('Cannot reach the Quorvel server.');
  line.mend();
  await press('Use invite code');
  await see("That invite code isn't valid.");

  await fill('Invite code', await newInvite());
  await loseAnswer('Use invite code');
  await press('Use invite code');
  await vi.waitFor(async () => expect((await user())?.userName).toBe('maya'));
});
