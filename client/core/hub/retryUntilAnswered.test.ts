// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { startLocalServer } from '../../../localserver/server.ts';
import { createFaultyConnection } from '../testing/faultyConnection.ts';
import { closePage, openPage, signUp } from '../testing/page.ts';

test('a request that must not get lost is sent again on reconnect', async () => {
  const server = await startLocalServer();
  const connection = await createFaultyConnection(server);
  openPage(connection);
  await signUp(server, 'maya');
  const { startHub } = await import('./chatHub.ts');
  const { retryAcrossConnections, retryUntilAnswered } = await import('./retryUntilAnswered.ts');
  const { api } = await import('../requests/api.ts');
  await startHub();

  connection.cut();
  const forgotten = retryUntilAnswered(api.friends);
  const ask = vi.fn(api.friends);
  const asked = retryAcrossConnections(ask);
  await expect(forgotten).rejects.toThrow();
  connection.mend();
  await asked;
  await expect(ask.mock.results.at(-1)?.value).resolves.toEqual([]);

  await closePage(server);
  await connection.close();
});

test('retries with growing pauses while the server is offline, and immediately on reconnect', async () => {
  vi.useFakeTimers();
  const { emitHubUp } = await import('./chatHub.ts');
  const { retryAcrossConnections } = await import('./retryUntilAnswered.ts');
  let isAway = true;
  const ask = vi.fn(async () => {
    if (isAway) throw new TypeError('Failed to fetch');
    return 'Yes';
  });
  const known = retryAcrossConnections(ask);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(ask.mock.calls.length).toBeLessThan(12);
  isAway = false;
  emitHubUp();
  expect(await known).toBe('Yes');
  vi.useRealTimers();
});
