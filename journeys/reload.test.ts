/*
 * Follows one signed-in page through two tests that build on each other. The first leaves a
 * changed layout and an unsent draft behind and checks them after a reload; the second expects the
 * same draft after a forced sign-out. Both share the page opened in beforeAll, so they have to run
 * in this order.
 */
import type { Page } from 'playwright-core';
import { beforeAll, expect, test } from 'vitest';
import { getNewestCode } from '../localserver/testPerson.ts';
import { goToPorch, signIn, startApp } from './app.ts';

const app = startApp();
let sam: Page;
beforeAll(async () => {
  sam = await app.openPorchAs('sam');
});

test('after a reload, the user is still signed in and sees the same layout and draft', async () => {
  await sam.getByRole('button', { name: 'Hide members' }).click();
  await sam.getByRole('button', { name: 'Hang out' }).click();
  await sam.getByRole('button', { name: 'Game table' }).waitFor({ state: 'detached' });

  await sam.getByLabel('Message #the-sofa').fill('I only wanted to say');

  const secondWindow = await sam.context().newPage();
  // Both windows load at the same time, so the reloaded one must find its own draft while a new
  // window of the same user is starting up.
  await Promise.all([sam.reload(), secondWindow.goto(app.server.origin)]);
  for (const window of [sam, secondWindow]) {
    await goToPorch(window);
    const field = window.getByLabel('Message #the-sofa');
    // A draft belongs to one window, so that it can't be sent twice.
    expect(await field.inputValue()).toBe(window === sam ? 'I only wanted to say' : '');
    // This button exists only while the list is hidden. Waiting for it also gives the layout time
    // to appear before count, which doesn't wait.
    await window.getByRole('button', { name: 'Show members' }).waitFor();
    expect(await window.getByRole('button', { name: 'Game table' }).count()).toBe(0);
  }
  await secondWindow.close();
});

test('changing the password signs the user out elsewhere with a notice, and the draft is still there after signing in', async () => {
  // Wait for the reload: text typed before would be lost.
  const freshPage = sam.waitForEvent('load', { timeout: 0 });
  const phone = await app.visit();
  await phone.getByRole('button', { name: 'Forgot password?' }).click();
  await phone.getByLabel('Username').fill('sam');
  await phone.keyboard.press('Enter');
  await phone.getByLabel('Reset code').waitFor();
  await phone.getByLabel('Reset code').fill(getNewestCode(app.server));
  await phone.getByLabel('New password', { exact: true }).fill('moonlight');
  await phone.keyboard.press('Enter');
  await phone.getByRole('button', { name: 'Skip tour' }).waitFor();

  // The listener was registered before the reset began, so a reload that happens while the phone
  // is still finishing isn't missed.
  await freshPage;
  await sam.getByText('Your session expired. Please sign in again.').waitFor();
  await signIn(sam, 'sam', 'moonlight');
  await goToPorch(sam);
  expect(await sam.getByLabel('Message #the-sofa').inputValue()).toBe('I only wanted to say');
});
