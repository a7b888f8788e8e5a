// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type LocalServer, startLocalServer } from '../../../localserver/server.ts';
import { createFaultyConnection, type FaultyConnection } from './faultyConnection.ts';
import { closePage, openPage, signUp } from './page.ts';

/**
 * Puts a connection with switchable faults between the page and a local server, and checks what
 * the page notices and what the server has really done. Each fault is mended before the test reads
 * the result through the same connection.
 */
let server: LocalServer;
let connection: FaultyConnection;

beforeEach(async () => {
  server = await startLocalServer();
  connection = await createFaultyConnection(server);
  openPage(connection);
  await signUp(server, 'maya');
});
afterEach(async () => {
  await closePage(server);
  await connection.close();
});

test('a faulty connection delays requests, cuts them, or loses only their responses', async () => {
  const { api } = await import('#core/requests/api.ts');
  const names = async () => (await api.servers()).map(({ name }) => name);
  // Receives successes and failures alike, so awaiting `create` never throws and the argument
  // tells which it was.
  const settled = vi.fn();
  const create = (name: string) => api.createServer(name, '#ff8552').then(settled, settled);

  connection.hang();
  const held = create('Held');
  await new Promise(resolve => setTimeout(resolve, 100));
  expect(settled).not.toHaveBeenCalled();
  connection.mend();
  await held;
  expect(await names()).toEqual(['Held']);

  connection.cut();
  await create('Cut');
  expect(settled).toHaveBeenLastCalledWith(expect.any(Error));
  connection.mend();
  expect(await names()).toEqual(['Held']);

  connection.loseAnswers();
  const unanswered = create('Unanswered');
  // Gives the request time to reach the server and its response time to get lost. Mending then
  // closes the connection that lost data, which ends the request with an error.
  await new Promise(resolve => setTimeout(resolve, 300));
  connection.mend();
  await unanswered;
  expect(settled).toHaveBeenLastCalledWith(expect.any(Error));
  // The server did create “Unanswered”, although the page got an error. “Cut” is missing because
  // it never arrived.
  expect(await names()).toEqual(['Held', 'Unanswered']);
});

test('the live connection returns when the faulty connection works again', async () => {
  const { startHub, getHub } = await import('#core/hub/chatHub.ts');
  // Set before the hub starts, so its first chunks are also 20 ms late in both directions.
  connection.delayBy(() => 20);
  await startHub();
  connection.cut();
  await expect(getHub().invoke('GetActiveCall')).rejects.toThrow();
  connection.mend();
  await startHub();
  expect(await getHub().invoke('GetActiveCall')).toBeNull();
});
