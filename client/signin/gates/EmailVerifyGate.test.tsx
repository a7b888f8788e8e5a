// @vitest-environment happy-dom
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { openPage, signUp } from '#core/testing/page.ts';
import { fill, leave, press, see, show } from '#core/testing/screen.ts';
import { type LocalServer, startLocalServer } from '../../../localserver/server.ts';
import { newestCode } from '../../../localserver/testPerson.ts';

let server: LocalServer;
beforeAll(async () => {
  server = await startLocalServer();
  openPage(server);
});
afterAll(async () => {
  leave();
  await server.close();
});

test('an address gets one code by itself, and codes prove whichever address was asked for last', async () => {
  await signUp(server, 'maya');
  const { useAuth } = await import('#core/session/auth.ts');
  const { user } = useAuth.getState();
  useAuth.setState({ user: user && { ...user, emailVerified: false } });
  const registrationLetters = server.outbox.letters.length;
  const sentTo = () => server.outbox.letters.slice(registrationLetters).map(({ to }) => to);

  const { default: EmailVerifyGate } = await import('./EmailVerifyGate.tsx');
  show(EmailVerifyGate);
  await see('We emailed a code to maya@example.org.');
  show(EmailVerifyGate);
  await press('Wrong email?');
  await fill('Email', 'maya@attic.example');
  await press('Send code');
  await see('We emailed a code to maya@attic.example.');
  await press('Resend code');
  await see('A new code is on its way to maya@attic.example.');
  expect(sentTo()).toEqual(['maya@example.org', 'maya@attic.example', 'maya@attic.example']);

  // Her own address again, however it is written, drops the change.
  await press('Wrong email?');
  await fill('Email', 'Maya@Example.org');
  await press('Send code');
  await see('We emailed a code to Maya@Example.org.');
  await fill('Verification code', 'wrong');
  await press('Verify & continue');
  await see('Invalid or expired code.');
  await fill('Verification code', newestCode(server));
  await press('Verify & continue');
  await vi.waitFor(() =>
    expect(useAuth.getState().user).toMatchObject({ email: 'maya@example.org', emailVerified: true }),
  );
});
