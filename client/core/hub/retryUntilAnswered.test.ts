// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { startLocalServer } from '../../../localserver/server.ts';
import { createFaultyConnection } from '../testing/faultyConnection.ts';
import { closePage, openPage, signUp } from '../testing/page.ts';

test('a request that gets no response is sent again on reconnect', async () => {
  const server = await startLocalServer();
  const connection = await createFaultyConnection(server);
  openPage(connection);
  await signUp(server, 'maya');
  const { startHub } = await import('./chatHub.ts');
  const { retryUntilAnswered } = await import('./retryUntilAnswered.ts');
  const { api } = await import('../requests/api.ts');
  await startHub();

  connection.cut();
  // The spy keeps the promise of each try, so the test can wait for the first one to fail.
  const ask = vi.fn(api.friends);
  const asked = retryUntilAnswered(ask);
  // The first try starts synchronously inside `retryUntilAnswered`, so its result already exists
  // here. Mending the connection before it fails could let it succeed without a retry.
  await expect(ask.mock.results[0]?.value).rejects.toThrow();
  connection.mend();
  expect(await asked).toEqual([]);

  await closePage(server);
  await connection.close();
});

test('retries with growing pauses while the server is offline, and immediately on reconnect', async () => {
  vi.useFakeTimers();
  const { emitHubUp } = await import('./chatHub.ts');
  const { retryUntilAnswered } = await import('./retryUntilAnswered.ts');
  let isAway = true;
  const ask = vi.fn(async () => {
    if (isAway) throw new TypeError('Failed to fetch');
    return 'Yes';
  });
  const known = retryUntilAnswered(ask);
  await vi.advanceTimersByTimeAsync(60_000);
  // A constant pause of one second would make about 60 calls in this minute.
  expect(ask.mock.calls.length).toBeLessThan(12);
  isAway = false;
  // Fake time stands still from here on, so no pause can run out. The next try must come from the
  // reconnect.
  emitHubUp();
  expect(await known).toBe('Yes');
  vi.useRealTimers();
});
