/*
 * Drives registration in real browser pages against an installation started with `demo: false`.
 * `register` fills in the form, survives a reload and a wrong code, and stops once the right code
 * is submitted, so each caller continues with whatever the app shows next. In the long test the
 * order matters: Ada has to sign up and create a server before Otto can be approved by her and use
 * her invite.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { getNewestCode } from '../localserver/testPerson.ts';
import { clickAndConfirm, openSection, unlockConsole } from './adminConsole.ts';
import { message, sendMessage, signIn, startApp } from './app.ts';

const app = startApp({ demo: false, otherServer: true });

/** Fills in the form and enters the code that arrives by email. */
async function register(page: Page, userName: string, inviteCode = '') {
  await page.getByRole('tab', { name: 'Create account' }).click();
  await page.getByLabel('Invite code').fill(inviteCode);
  await page.getByLabel('Username').fill(userName);
  await page.getByLabel('Email').fill(`${userName}@example.org`);
  // Labels match by substring unless `exact` is set, so another label containing "Password" would
  // make this ambiguous.
  await page.getByLabel('Password', { exact: true }).fill('porch-light');
  await page.keyboard.press('Enter');

  const code = page.getByLabel('Verification code');
  // The field appears once the form has been accepted. Reloading earlier could cut off the
  // request.
  await code.waitFor();
  // Phones may reload the page while the user reads their email.
  await page.reload();
  // A wrong code comes first, to show that a failed attempt neither closes the form nor uses up
  // the real code.
  await code.fill('none');
  await page.keyboard.press('Enter');
  await page.getByText('Invalid or expired code.').waitFor();
  await code.fill(getNewestCode(app.server));
  await page.keyboard.press('Enter');
}

test('a sign-up error is visible on a small laptop screen', async () => {
  const eve = await app.visit({ viewport: { width: 1280, height: 740 } });
  await eve.getByRole('tab', { name: 'Create account' }).click();
  // The other fields hold the same kind of values that `register` submits successfully, which
  // leaves the one-letter name as the reason for the error.
  await eve.getByLabel('Username').fill('e');
  await eve.getByLabel('Email').fill('eve@example.org');
  await eve.getByLabel('Password', { exact: true }).fill('porch-light');
  await eve.keyboard.press('Enter');
  const error = eve.getByRole('alert');
  await error.waitFor();
  // The box is measured from the top of the viewport. With y 690 and height 40 the error ends at
  // 730 and still fits into 740.
  const { y = 0, height = 0 } = (await error.boundingBox()) ?? {};
  expect(y + height).toBeLessThan(740);
});

test('the first two people of a new installation sign up, join a server and talk', async () => {
  const ada = await app.visit();
  await register(ada, 'ada');
  for (let step = 1; step < 5; step += 1) await ada.getByRole('button', { name: 'Next' }).click();
  await ada.getByRole('button', { name: 'Enter Quorvel' }).click();
  await ada
    .getByRole('navigation', { name: 'Places' })
    .getByRole('button', { name: 'Create a server' })
    .click();
  await ada.getByRole('dialog').getByRole('textbox').fill('The Lighthouse');
  await ada.keyboard.press('Enter');
  await sendMessage(ada, 'Is anybody out there?');
  await message(ada, 'Is anybody out there?').waitFor();

  // Otto signs up without an invite. Ada approves him, and he can sign in before the email arrives.
  const otto = await app.visit();
  await register(otto, 'otto');
  await otto.getByText('Your request to join is waiting for approval.').waitFor();
  await unlockConsole(app, ada, 'porch-light');
  await openSection(ada, 'Invites');
  await clickAndConfirm(ada, 'Approve');
  await ada.getByRole('button', { name: 'Close admin console' }).click();
  await otto.getByRole('button', { name: 'Back to log in' }).click();
  await signIn(otto, 'otto', 'porch-light');
  await otto.getByRole('button', { name: 'Skip tour' }).click();
  await otto.getByRole('button', { name: 'Join a server with an invite' }).click();
  // After the refusal, the same field must still accept the real invite below.
  await otto.getByRole('textbox', { name: 'Invite code' }).fill('not a code');
  await otto.keyboard.press('Enter');
  await otto.getByRole('alert').waitFor();

  await ada.getByRole('button', { name: 'Invite', exact: true }).click();
  const invite = await ada.getByRole('dialog').getByRole('status').textContent();
  await otto.getByRole('textbox', { name: 'Invite code' }).fill(invite ?? '');
  await otto.keyboard.press('Enter');
  await message(otto, 'Is anybody out there?').waitFor();
  await sendMessage(otto, 'I saw the light.');
  await ada.getByRole('button', { name: 'Done' }).click();
  await message(ada, 'I saw the light.').waitFor();
  // No polling is needed: Otto's message, sent after he joined, is already visible. Exactly one
  // greeting also rules out a duplicate.
  expect(await message(ada, 'Welcome, otto').count()).toBe(1);
});
