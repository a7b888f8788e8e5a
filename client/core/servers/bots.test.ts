// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { openPageOf } from '../testing/page.ts';

test('adds and removes a bot, and rejects if the server refuses', async () => {
  const server = await openPageOf('maya');
  const { api } = await import('../requests/api.ts');
  const { addBot, bots, removeBot } = await import('./bots.ts');
  const { id: house } = await api.createServer('House', '#3f8f6a');
  // Reads the first bot of the shared list, which the add and remove calls reload before they
  // settle. That is why the checks below need no waiting.
  const places = () => bots.now()?.bots[0]?.inServerIds;

  await bots.reload();
  const bot = bots.now()?.bots[0]?.id ?? '';
  expect(places()).toEqual([]);
  await addBot(bot, house);
  expect(places()).toEqual([house]);
  // The reload also runs after a refusal, but must not swallow the rejection.
  await expect(addBot('nobody', house)).rejects.toThrow();
  await removeBot(bot, house);
  expect(places()).toEqual([]);
  await server.close();
});
