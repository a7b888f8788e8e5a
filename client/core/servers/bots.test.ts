// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { openPageOf } from '../testing/page.ts';

test('a bot comes to a server and leaves it, and a refusal is told', async () => {
  const server = await openPageOf('maya');
  const { api } = await import('../requests/api.ts');
  const { useBots } = await import('./bots.ts');
  const { id: house } = await api.createServer('House', '#3f8f6a');
  const state = useBots.getState;
  const places = () => state().overview?.bots[0]?.inServerIds;

  await state().load();
  const bot = state().overview?.bots[0]?.id ?? '';
  expect([places(), state().loading]).toEqual([[], false]);
  await state().add(bot, house);
  expect(places()).toEqual([house]);
  await expect(state().add('nobody', house)).rejects.toThrow();
  await state().remove(bot, house);
  expect(places()).toEqual([]);
  await server.close();
});
