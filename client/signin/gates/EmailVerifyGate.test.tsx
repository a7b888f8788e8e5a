// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { intercept, openPage } from '#core/testing/page.ts';
import { click, dropPage, fill, openPageForEach, render, waitForText } from '#core/testing/screen.ts';
import { getNewestCode } from '../../../localserver/testPerson.ts';

const server = openPageForEach('maya');

/** Opens the screen for a user whose e-mail address isn't confirmed yet. */
async function openGate() {
  // Imported when a test calls this, not at the top, so the import runs only after the page has
  // been set up.
  const { useAuth } = await import('#core/session/auth.ts');
  await useAuth.getState().bootstrap();
  const { user } = useAuth.getState();
  // Changes only the store in the page, not the server. The spread keeps the id and the address,
  // on which the screen's storage key and its automatic code depend.
  useAuth.setState({ user: user && { ...user, emailVerified: false } });
  render((await import('./EmailVerifyGate.tsx')).default);
  return useAuth;
}

test('sends one code automatically, and codes confirm the address that was entered last', async () => {
  const { letters } = server().outbox;
  // Letters that were sent before the screen opens are skipped. With one earlier letter, slice(1)
  // leaves just those that this test has caused.
  const registrationLetters = letters.length;
  const sentTo = () => letters.slice(registrationLetters).map(({ to }) => to);

  await openGate();
  await waitForText('We emailed a code to maya@example.org.');
  // Opens the screen a second time on the same page. The address was already remembered as the
  // last automatic one, so no second letter may go out.
  const useAuth = await openGate();
  await click('Wrong email?');
  await waitForText('Update your email');
  // A phone's back button leaves the form, not the app.
  const { emitWindowEvent } = await import('#core/page/windowEvents.ts');
  expect(emitWindowEvent('quorvel:back')).toBe(false);
  // This link exists only on the code form, so finding it also proves that the back step has
  // closed the address form.
  await click('Wrong email?');
  await fill('Email', 'maya@attic.example');
  await click('Send code');
  await waitForText('We emailed a code to maya@attic.example.');
  await click('Resend code');
  await waitForText('A new code is on its way to maya@attic.example.');
  // One automatic letter in spite of two openings, then one for the new address, and one for the
  // resend, which has to go to the new address too.
  expect(sentTo()).toEqual(['maya@example.org', 'maya@attic.example', 'maya@attic.example']);

  // Entering her own address again cancels the change. Upper and lower case don't matter.
  await click('Wrong email?');
  // In lower case this equals the account's address, so the pending address is dropped, and the
  // next code confirms the account's own one. The notice still shows the spelling that was typed.
  await fill('Email', 'Maya@Example.org');
  await click('Send code');
  await waitForText('We emailed a code to Maya@Example.org.');
  // A wrong code must leave the form usable, because the right one is entered on it next.
  await fill('Verification code', 'wrong');
  await click('Verify & continue');
  await waitForText('Invalid or expired code.');
  await fill('Verification code', getNewestCode(server()));
  await click('Verify & continue');
  // The address is still in lower case: confirming it changes only emailVerified and doesn't take
  // over the typed spelling.
  await vi.waitFor(() =>
    expect(useAuth.getState().user).toMatchObject({ email: 'maya@example.org', emailVerified: true }),
  );
});

// The two cases cover both ways to confirm: the automatic code for the account's own address, and
// the code for a changed one.
test.each(['maya@example.org', 'maya@attic.example'])(
  'the code sent to %s works even if the phone has closed the page in the meantime',
  async email => {
    await openGate();
    await waitForText('We emailed a code to maya@example.org.');
    if (email !== 'maya@example.org') {
      await click('Wrong email?');
      await fill('Email', email);
      await click('Send code');
      await waitForText(`We emailed a code to ${email}.`);
    }
    const code = getNewestCode(server());
    const { letters } = server().outbox;
    // Counted before the page is dropped, so a letter caused by reopening the screen would show up
    // in the slice below.
    const before = letters.length;
    dropPage();
    openPage(server());
    const useAuth = await openGate();
    // For the changed address, this text can only come from the saved step, because the account
    // still has the old one.
    await waitForText(`Enter the code we sent to ${email}`);
    await fill('Verification code', code);
    await click('Verify & continue');
    await vi.waitFor(() => expect(useAuth.getState().user).toMatchObject({ email, emailVerified: true }));
    // No new code was sent, because it would have made this one invalid.
    expect(letters.slice(before).map(({ to }) => to)).not.toContain('maya@example.org');
  },
);

test('confirming the address lets the user in, even if the next request fails', async () => {
  const useAuth = await openGate();
  await waitForText('We emailed a code to maya@example.org.');
  // Set up only after the screen has opened and its code has been sent, so the failure affects
  // just what follows the confirmation. The screen marks the user as confirmed by itself, without
  // loading the user again.
  intercept('/api/me', () => Promise.reject(new TypeError('Failed to fetch')));
  await fill('Verification code', getNewestCode(server()));
  await click('Verify & continue');
  await vi.waitFor(() => expect(useAuth.getState().user?.emailVerified).toBe(true));
});
