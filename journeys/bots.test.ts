/*
 * Adds, subscribes and removes a bot on Sam's page while Theo's page, open on the same server,
 * shows whether other members see the change without reloading.
 */
import { expect, test } from 'vitest';
import { startApp } from './app.ts';

const app = startApp();

test('adds a bot to a server, subscribes to its alerts and removes it again', async () => {
  const [sam, theo] = await Promise.all([app.openPorchAs('sam'), app.openPorchAs('theo')]);
  await theo.getByRole('button', { name: 'Sunday League' }).click();
  // A locator searches anew at each use, so it can be created before the bot is there and serve
  // for both its arrival and its removal.
  const bot = theo
    .getByRole('complementary', { name: 'Your people' })
    .getByRole('button', { name: 'Free Games' });
  await theo.getByText('Apps & helpers').waitFor({ state: 'detached' });

  await sam.getByRole('button', { name: 'Friends & Direct Messages' }).click();
  await sam.getByRole('button', { name: 'Apps & bots' }).click();
  await sam.getByText('Added to 1 server').waitFor();
  await sam.getByRole('button', { name: 'Manage servers & alerts' }).click();
  const dialog = sam.getByRole('dialog', { name: 'Free Games' });
  // Sam is only a guest in The Back Porch, so he can't add or remove bots there.
  expect(await dialog.getByRole('button', { name: 'Remove from The Back Porch' }).count()).toBe(0);
  await dialog.getByRole('button', { name: 'Add to Sunday League' }).click();
  await bot.waitFor();

  // force skips the check that the checkbox can be clicked. Its name changes with its state, so
  // finding the "Stop receiving" name proves that the subscription is on.
  await dialog.getByRole('checkbox', { name: 'Receive GOG alerts in Sunday League' }).click({ force: true });
  await dialog.getByRole('checkbox', { name: 'Stop receiving GOG alerts in Sunday League' }).waitFor();
  // Wait, because two quick clicks count as one.
  await sam.waitForTimeout(1_000);
  await dialog.getByRole('button', { name: 'Remove from Sunday League' }).click();
  await bot.waitFor({ state: 'detached' });
  await dialog.getByRole('button', { name: 'Close' }).click();
  // Back to the count from the beginning, so the removal took away only Sunday League.
  await sam.getByText('Added to 1 server').waitFor();
});
