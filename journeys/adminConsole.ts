/*
 * Takes the owner's page through the admin console. unlockConsole first enables MFA in the account
 * settings and then signs in to the console with the password and a code, which it gets from the
 * test server's outbox instead of a real authenticator.
 */
import type { Page } from 'playwright-core';
import type { TestApp } from './app.ts';

/** Sets up an authenticator for the owner of the installation and unlocks the console with it. */
export async function unlockConsole({ server }: TestApp, owner: Page, password: string) {
  let code = '';
  // Set before the setup begins, so that no code is missed. A later code replaces the earlier one.
  server.outbox.onAuthenticatorCode = (_userName, next) => {
    code = next;
  };
  const open = owner.getByRole('button', { name: 'Admin console', exact: true });
  await open.click();
  await owner.getByRole('button', { name: 'Open Account & Security' }).click();
  await owner.getByRole('button', { name: 'Set up authenticator' }).click();
  const field = owner.getByLabel('Enter the 6-digit code from the app');
  // The argument of fill is read before fill itself waits. Without this line, the code could still
  // be empty.
  await field.waitFor();
  await field.fill(code);
  await owner.keyboard.press('Enter');
  await owner.getByText('MFA is enabled.').waitFor();
  await owner.keyboard.press('Escape');

  await open.click();
  await owner.getByLabel('Password').fill(password);
  await owner.getByLabel('Authenticator code').fill(code);
  await owner.keyboard.press('Enter');
  await owner
    .getByRole('heading', { name: /break-in|Nothing serious/ })
    .first()
    .waitFor();
}

export const openSection = (owner: Page, tab: string) =>
  owner.getByRole('navigation', { name: 'Console sections' }).getByRole('button', { name: tab }).click();

/** Clicks a button and confirms the dialog that follows. */
export async function clickAndConfirm(owner: Page, name: string, reason?: string) {
  await owner.getByRole('button', { name, exact: true }).first().click();
  const question = owner.getByRole('alertdialog');
  if (reason) await question.getByRole('textbox', { name: /^Reason/ }).fill(reason);
  // Relies on the confirming button being the last one in the dialog.
  await question.getByRole('button').last().click();
  await question.waitFor({ state: 'detached' });
}
