// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { intercept } from '#core/testing/page.ts';
import { click, fill, openPageForEach, render, waitForText } from '#core/testing/screen.ts';
import { getNewestCode } from '../../../localserver/testPerson.ts';

const server = openPageForEach('maya');

test('a delayed response with the old e-mail address does not overwrite the new one', async () => {
  const { useAuth } = await import('#core/session/auth.ts');
  const { EmailForm, useEmailForm } = await import('./EmailForm.tsx');
  render(() => <EmailForm form={useEmailForm()} />);
  await fill('Email', 'porch@example.org');
  await click('Update email');
  await waitForText('We sent a code');

  let arrive: (() => void) | undefined;
  // The request reaches the server while the old address is still saved, but the first answer is
  // held until arrive is called. Later requests pass straight through.
  const record = intercept('/api/me', async send => {
    const answer = await send();
    if (record.mock.calls.length === 1) await new Promise<void>(resolve => (arrive = resolve));
    return answer;
  });
  // The user's record also reloads whenever a friend changes their name.
  const loading = useAuth.getState().refreshUser();
  // arrive is set only after the server has answered, so the held record is certain to contain the
  // old address.
  await vi.waitFor(() => expect(arrive).toBeDefined());
  await fill('Email confirmation code', getNewestCode(server()));
  await click('Confirm email');
  await waitForText('Email updated and verified.');
  arrive?.();
  // Without this wait, the check below could run before the late answer was handled.
  await loading;
  expect(useAuth.getState().user?.email).toBe('porch@example.org');
});
