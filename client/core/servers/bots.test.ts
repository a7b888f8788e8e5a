// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { startLocalServer } from '../../../localserver/server.ts';
import { openPage, signUp } from '../testing/page.ts';

test('a bot comes to a server and leaves it, and a refusal says so until the next list', async () => {
  const server = await startLocalServer();
  openPage(server);
  await signUp(server, 'maya');
  const { api } = await import('../requests/api.ts');
  const { useBots } = await import('./bots.ts');
  const { id: house } = await api.createServer('House', '#3f8f6a');
  const state = useBots.getState;
  const places = () => state().overview?.bots[0]?.inServerIds;

  await state().load();
  const bot = state().overview?.bots[0]?.id ?? '';
  expect([places(), state().loading]).toEqual([[], false]);
  expect(await state().add(bot, house)).toBe(true);
  expect(places()).toEqual([house]);
  expect(await state().add('nobody', house)).toBe(false);
  expect(state().error).toBe('Could not add the bot to that server.');
  expect(await state().remove(bot, house)).toBe(true);
  expect([places(), state().error]).toEqual([[], null]);
  await server.close();
});
