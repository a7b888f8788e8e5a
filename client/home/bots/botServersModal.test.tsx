// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { intercept } from '#core/testing/page.ts';
import { eachOnPageOf, onScreen, press, see, show } from '#core/testing/screen.ts';

eachOnPageOf('maya');

test('shows a bot as added if the answer got lost, and no error that it could not be added', async () => {
  const { api } = await import('#core/requests/api.ts');
  const { default: BotsPanel } = await import('./BotsPanel.tsx');
  const { id } = await api.createServer('House', '#ff8552');
  const bot = (await api.bots()).bots.find(({ userName }) => userName.includes('dj'));
  show(BotsPanel);
  await press('Manage servers');
  intercept(`/api/bots/${bot?.id}/servers/${id}`, async send => {
    await send();
    throw new TypeError('Failed to fetch');
  });
  await press('Add to House');
  await see('Cannot reach the Quorvel server.');
  await see('Remove');
  expect(onScreen()).not.toContain('Could not add');
});
