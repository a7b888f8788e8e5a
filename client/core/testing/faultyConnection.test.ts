// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type LocalServer, startLocalServer } from '../../../localserver/server.ts';
import { createFaultyConnection, type FaultyConnection } from './faultyConnection.ts';
import { closePage, openPage, signUp } from './page.ts';

let server: LocalServer;
let line: FaultyConnection;

beforeEach(async () => {
  server = await startLocalServer();
  line = await createFaultyConnection(server);
  openPage(line);
  await signUp(server, 'maya');
});
afterEach(async () => {
  await closePage(server);
  await line.close();
});

test('a faulty connection delays requests, cuts them, or loses only their answers', async () => {
  const { api } = await import('#core/requests/api.ts');
  const names = async () => (await api.servers()).map(({ name }) => name);
  const settled = vi.fn();
  const create = (name: string) => api.createServer(name, '#ff8552').then(settled, settled);

  line.hang();
  const held = create('Held');
  await new Promise(resolve => setTimeout(resolve, 100));
  expect(settled).not.toHaveBeenCalled();
  line.mend();
  await held;
  expect(await names()).toEqual(['Held']);

  line.cut();
  await create('Cut');
  expect(settled).toHaveBeenLastCalledWith(expect.any(Error));
  line.mend();
  expect(await names()).toEqual(['Held']);

  line.loseAnswers();
  const unanswered = create('Unanswered');
  await new Promise(resolve => setTimeout(resolve, 300));
  line.mend();
  await unanswered;
  expect(settled).toHaveBeenLastCalledWith(expect.any(Error));
  expect(await names()).toEqual(['Held', 'Unanswered']);
});

test('the live connection returns when the faulty connection works again', async () => {
  const { startHub, getHub } = await import('#core/hub/chatHub.ts');
  line.delayBy(() => 20);
  await startHub();
  line.cut();
  await expect(getHub().invoke('GetActiveCall')).rejects.toThrow();
  line.mend();
  await startHub();
  expect(await getHub().invoke('GetActiveCall')).toBeNull();
});
