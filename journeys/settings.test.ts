/*
 * Checks that choices made in the settings dialog take effect and last, and how sessions react
 * when a password or an authenticator changes. Each test uses a different person, so a changed
 * password doesn't get in the way of the next one. They reach their pages through openSettings,
 * and second windows are opened in the same browser context to share the sign-in.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { getAuthenticatorCode } from '../localserver/testPerson.ts';
import { goToPorch, signIn, startApp } from './app.ts';
import { getLiveDevices, joinFireplace, watchDevices } from './devices.ts';

const app = startApp({ devices: true });

const getSettings = (page: Page) => page.getByRole('dialog', { name: 'Your settings' });

async function openSettings(page: Page, name: string) {
  // The dialog may still be open from an earlier call, and then only the page is switched.
  // isVisible answers at once without waiting, so a dialog that is just closing should be awaited
  // before calling this.
  if (!(await getSettings(page).isVisible()))
    await page.getByRole('button', { name: 'User Settings' }).click();
  await getSettings(page).getByRole('navigation').getByRole('button', { name }).click();
  // This is the whole dialog, not the chosen page, and it is looked up anew on each use. That is
  // why a variable such as account still works after signing out and opening the settings again.
  return getSettings(page);
}

/**
 * Reads what the document really uses, the theme attribute and the inline font size, rather than
 * the state of the controls.
 */
const getAppearance = (page: Page) =>
  page.evaluate(() => ({
    theme: document.documentElement.dataset.theme,
    size: document.body.style.fontSize,
  }));

test("settings apply immediately, after a reload, and in the user's other window", async () => {
  const sam = await app.openPorchAs('sam');
  const other = await sam.context().newPage();
  await other.goto(app.server.origin);
  await goToPorch(other);

  const appearance = await openSettings(sam, 'Appearance');
  await appearance.getByRole('button', { name: 'Light' }).click();
  await appearance.getByRole('slider', { name: 'Font size' }).press('ArrowRight');
  const chosen = { theme: 'light', size: '15px' };
  expect(await getAppearance(sam)).toEqual(chosen);
  // The window where the choice was made is checked at once, but the other one has to hear of it
  // first and is therefore polled.
  await expect.poll(() => getAppearance(other)).toEqual(chosen);

  // While a shortcut is being recorded, Escape stops the recording and does not close the settings.
  const keys = await openSettings(sam, 'Keybinds');
  await keys.getByRole('button', { name: 'Record Toggle mute' }).click();
  await sam.keyboard.press('Escape');
  await keys.getByRole('button', { name: 'Record Toggle mute' }).click();
  await sam.keyboard.press('Control+Shift+KeyD');
  await keys.getByText('Not set').waitFor();

  const profile = await openSettings(sam, 'Profile');
  await profile.getByLabel('Display name').fill('Sam of the kettle');
  await profile.getByRole('button', { name: 'Sleepy' }).click();
  // Leaving the page and returning must keep the unsaved name and mood, unlike a category name in
  // the server settings, which is discarded.
  await openSettings(sam, 'Account & Security');
  await openSettings(sam, 'Profile');
  await profile.getByText('You have unsaved profile changes').waitFor();
  await profile.getByLabel('Display name').press('Enter');
  await profile.getByText('Your profile is up to date').waitFor();
  expect(await profile.getByRole('alert').count()).toBe(0);
  await other.getByRole('complementary', { name: 'Your people' }).getByText('Sam of the kettle').waitFor();

  await sam.reload();
  await goToPorch(sam);
  expect(await getAppearance(sam)).toEqual(chosen);
  await joinFireplace(sam);
  // The shortcut recorded before the reload must still work. The button is called 'Unmute' only
  // while the microphone is muted, so finding it proves that the keys took effect.
  await sam.keyboard.press('Control+Shift+KeyD');
  await sam
    .getByRole('toolbar', { name: 'Voice controls' })
    .getByRole('button', { name: 'Unmute' })
    .waitFor();
});

test('changing the password signs the user out everywhere, and the new password works for the next sign-in', async () => {
  const theo = await app.openPorchAs('theo');
  const other = await theo.context().newPage();
  await other.goto(app.server.origin);
  const account = await openSettings(theo, 'Account & Security');
  await account.getByLabel('Current password').fill('porchlight');
  await account.getByLabel('New password', { exact: true }).fill('kettle-on');
  // The two entries differ on purpose, so the first attempt must be stopped with a message and
  // leave the session alone.
  await account.getByLabel('Confirm new password').fill('kettle-off');
  await account.getByRole('button', { name: 'Update password' }).click();
  await account.getByText('New passwords do not match.').waitFor();
  await account.getByLabel('Confirm new password').fill('kettle-on');
  await account.getByRole('button', { name: 'Update password' }).click();
  // Both windows have to return to the sign-in form, including the one in which the password was
  // changed.
  await Promise.all([theo, other].map(page => page.getByLabel('Username').waitFor()));
  await signIn(theo, 'theo', 'kettle-on');
  await goToPorch(theo);
});

test('an authenticator is required at sign-in until it is disabled', async () => {
  const ines = await app.openPorchAs('ines');
  const account = await openSettings(ines, 'Account & Security');
  await account.getByRole('button', { name: 'Set up authenticator' }).click();
  await account.getByRole('img', { name: 'Authenticator setup QR code' }).waitFor();
  // The same secret that an app would scan from the QR code is shown as text. It is kept for
  // calculating codes, also after the next sign-in.
  const secret = (await account.locator('code').textContent()) ?? '';
  const code = account.getByLabel('Enter the 6-digit code from the app');
  await code.fill('000000');
  await account.getByRole('button', { name: 'Verify and enable' }).click();
  await account.getByRole('alert').getByText('That code is incorrect.').waitFor();
  // This code is for the current moment and is used up by enabling. Disabling later asks for the
  // code of 30 seconds ahead, the usual length of one step, to get a different one.
  await code.fill(getAuthenticatorCode(secret));
  await account.getByRole('button', { name: 'Verify and enable' }).click();
  await account.getByText('MFA is enabled.').waitFor();
  // Keep a recovery code now, because the list is left with the next click and the sign-in below
  // needs one.
  const spare = (await account.getByRole('listitem').first().textContent()) ?? '';
  await account.getByRole('button', { name: 'I saved them — sign out' }).click();

  await signIn(ines, 'ines');
  await ines.getByLabel('Authenticator or recovery code').fill(spare);
  await ines.getByRole('button', { name: 'Verify code' }).click();
  await goToPorch(ines);
  await openSettings(ines, 'Account & Security');
  // One code was spent at the sign-in above, so a set of 10 is down to 9.
  await account.getByText('9 recovery codes remain').waitFor();
  // Each code works only once, so use the next one.
  await account.getByLabel('Authenticator code').fill(getAuthenticatorCode(secret, Date.now() + 30_000));
  await account.getByRole('button', { name: 'Disable MFA and sign out' }).click();
  // No code is entered this time: reaching the porch with the password alone shows that the
  // authenticator is off.
  await signIn(ines, 'ines');
  await goToPorch(ines);
});

test('the microphone test continues on other pages and stops when the settings close', async () => {
  const kofi = await app.openPorchAs('kofi');
  await watchDevices(kofi);
  const voice = await openSettings(kofi, 'Voice & Video');
  await voice.getByRole('button', { name: 'Test mic' }).click();
  await voice.getByRole('img', { name: 'Microphone level' }).waitFor();
  await openSettings(kofi, 'Layout');
  // Layout has replaced the page that started the test, yet exactly one audio device must still be
  // live.
  expect(await getLiveDevices(kofi)).toEqual(['audio']);
  await kofi.keyboard.press('Escape');
  // The microphone is released shortly after the dialog closes rather than at the key press, so
  // poll until no device is left.
  await expect.poll(() => getLiveDevices(kofi)).toEqual([]);

  // Close the settings before the microphone has started.
  await openSettings(kofi, 'Voice & Video');
  await voice.getByRole('button', { name: 'Test mic' }).click();
  await kofi.keyboard.press('Escape');
  await getSettings(kofi).waitFor({ state: 'detached' });
  await expect.poll(() => getLiveDevices(kofi)).toEqual([]);
});
