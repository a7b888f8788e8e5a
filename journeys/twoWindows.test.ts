import { expect, test } from 'vitest';
import { arrive, goToPorch, message, say, signIn, startApp } from './app.ts';

const app = startApp();

test('of two windows of one browser, neither ever writes in the name of somebody who has left', async () => {
  const one = await app.enterAs('sam');
  const other = await one.context().newPage();
  await other.goto(app.server.origin);
  await goToPorch(other);

  // Sam signs out where one can: before an address that waits to be confirmed.
  await one.route('**/api/me', async route => {
    const response = await route.fetch();
    await route.fulfill({ response, json: { ...(await response.json()), emailVerified: false } });
  });
  await one.reload();
  await one.getByRole('button', { name: 'Log out' }).click();
  await one.unroute('**/api/me');
  await other.getByLabel('Username').waitFor();

  await one.getByLabel('Username').waitFor();
  await arrive(one, 'maya');
  await one.getByRole('heading', { name: 'Home' }).waitFor();

  // Now Sam is back in the other window, and Maya's follows without a touch.
  const freshPage = one.waitForEvent('load');
  await signIn(other, 'sam');
  await freshPage;
  await Promise.all([goToPorch(one), goToPorch(other)]);
  // A second try of this test finds what the first one has said.
  const words = `Who is hungry? ${Date.now()}`;
  await say(one, words);
  const said = message(other, words);
  await said.waitFor();
  expect(await said.textContent()).toContain('Sam');
});
