/*
 * Lets maya work in the admin console while sam's page, open at the same time, shows what her
 * changes do to him. The steps form one chain: the reason typed when the account is disabled is
 * what the audit log must show at the end, and sam has to be let back in before he can see the
 * announcement.
 */
import { expect, test } from 'vitest';
import { DEMO_PASSWORD } from '../localserver/demoData/addDemoData.ts';
import { clickAndConfirm, openSection, unlockConsole } from './adminConsole.ts';
import { signIn, startApp } from './app.ts';

const app = startApp();

test('the owner disables an account, dismisses a report and makes an announcement, and the audit log shows the disabled account', async () => {
  const [maya, sam] = await Promise.all([app.openPorchAs('maya'), app.openPorchAs('sam')]);
  expect(await sam.getByRole('button', { name: 'Admin console' }).count()).toBe(0);
  await unlockConsole(app, maya, DEMO_PASSWORD);

  // Part of a name is enough. The first Escape only clears the search.
  await maya.keyboard.press('/');
  // This search must be gone before the next one is typed, or the field would hold "thesa" and
  // sam's option would not be found.
  await maya.keyboard.type('the');
  await maya.keyboard.press('Escape');
  await maya.keyboard.type('sa');
  await maya.getByRole('option', { name: /@sam/ }).click();
  await clickAndConfirm(maya, 'Disable account', 'Loud kettle');
  // Sam's page does nothing itself here: the open session has to end by itself.
  await sam.getByRole('button', { name: 'Sign in' }).waitFor();
  await signIn(sam, 'sam');
  await sam.getByText('This account is disabled.').waitFor();
  await clickAndConfirm(maya, 'Re-enable account');
  // Nothing is typed again, so this attempt relies on what the form still holds.
  await sam.getByRole('button', { name: 'Sign in' }).click();
  await sam.getByRole('heading', { name: 'Home' }).waitFor();

  let requestCount = 0;
  // Counting starts before the section opens, so its first load is included.
  maya.on('request', request => {
    if (request.url().includes('/api/admin/reports')) requestCount += 1;
  });
  await openSection(maya, 'Reports');
  await clickAndConfirm(maya, 'Dismiss');
  await maya.getByText('No open reports').waitFor();
  // Requests that repeat by themselves would keep the console unlocked forever.
  expect(requestCount).toBeLessThan(5);

  await openSection(maya, 'App & health');
  await maya.getByRole('textbox', { name: /^Text/ }).fill('The lamp is being cleaned.');
  await maya.keyboard.press('Enter');
  await sam.getByText('The lamp is being cleaned.').waitFor();
  await maya.getByRole('button', { name: 'Clear' }).click();
  await sam.getByText('The lamp is being cleaned.').waitFor({ state: 'detached' });

  await openSection(maya, 'Audit log');
  await maya.getByRole('radio', { name: 'Console changes' }).click();
  await maya.getByText('@maya → @sam · Loud kettle').waitFor();
  await maya.getByRole('button', { name: 'Lock', exact: true }).click();
  await maya.getByRole('heading', { name: 'Unlock the admin console' }).waitFor();
});
