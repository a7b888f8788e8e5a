// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { intercept } from '#core/testing/page.ts';
import { click, getScreenText, openPageForEach, render, waitForText } from '#core/testing/screen.ts';

// The test runs as the user `maya`, so the server and the bot list that it asks for below are
// hers.
openPageForEach('maya');

test('if only the response to adding a bot was lost, shows the bot as added, and no error that it could not be added', async () => {
  const { api } = await import('#core/requests/api.ts');
  const { default: BotsPanel } = await import('./BotsPanel.tsx');
  const { id } = await api.createServer('House', '#ff8552');
  const bot = (await api.bots()).bots.find(({ userName }) => userName.includes('dj'));
  render(BotsPanel);
  await click('Manage servers');
  // The real request is sent first and only then does the call fail, so the bot is added although
  // the page sees a network error.
  intercept(`/api/bots/${bot?.id}/servers/${id}`, async send => {
    await send();
    throw new TypeError('Failed to fetch');
  });
  await click('Add to House');
  await waitForText('Cannot reach the Quorvel server.');
  await waitForText('Remove');
  // This comes after the wait for Remove, because a missing text proves little while the panel is
  // still working.
  expect(getScreenText()).not.toContain('Could not add');
});
