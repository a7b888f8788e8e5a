// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { addOtherPerson, closePage, intercept, openPageOf } from '../testing/page.ts';

test('a friend request can be accepted again after a lost response', async () => {
  const server = await openPageOf('maya');
  const theo = await addOtherPerson(server, 'theo');
  await theo.request('POST', '/api/friends/request', { userName: 'maya' });
  const { acceptFriend: accept, friends } = await import('./friends.ts');
  // The request reaches the server before the error is thrown, so the friendship is already
  // accepted there while the client sees a network failure.
  const requests = intercept(`/api/friends/${theo.id}/accept`, async send => {
    await send();
    throw new TypeError('Failed to fetch');
  });
  await expect(accept(theo.id)).rejects.toThrow('Cannot reach');
  // Requests now pass straight through, so the second accept meets a server that has already
  // handled the first.
  requests.mockImplementation(send => send());
  await accept(theo.id);
  expect(friends.now()?.map(({ id }) => id)).toEqual([theo.id]);
  await expect(accept('nobody')).rejects.toThrow();
  await closePage(server);
});
