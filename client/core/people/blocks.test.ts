// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { addOtherPerson, closePage, intercept, openPage, openPageOf } from '../testing/page.ts';

test('if the list of blocked people cannot be loaded, keeps the last one and applies new changes to it', async () => {
  const server = await openPageOf('maya');
  const { id } = await addOtherPerson(server, 'theo');
  const sam = await addOtherPerson(server, 'sam');
  await (await import('./blocks.ts')).block(id);

  openPage(server);
  const requests = intercept('/api/blocks', async () => new Response(null, { status: 503 }));
  const { block, blocks, isBlocked, unblock } = await import('./blocks.ts');
  await (await import('../session/auth.ts')).useAuth.getState().bootstrap();
  await blocks.reload();
  expect(isBlocked(id)).toBe(true);
  await unblock(id);
  expect(isBlocked(id)).toBe(false);
  requests.mockImplementation(async () => Response.json([{ id, displayName: 'theo' }]));
  await blocks.reload();
  expect(isBlocked(id)).toBe(true);

  requests.mockImplementation(async () => new Response(null, { status: 503 }));
  await block(sam.id);
  await unblock(id);
  expect([isBlocked(id), isBlocked(sam.id)]).toEqual([false, true]);
  // The block was removed on another device, so the loaded list equals the one that is already shown.
  requests.mockImplementation(async () => Response.json([]));
  await blocks.reload();
  expect(isBlocked(sam.id)).toBe(false);
  await closePage(server);
});

test('shows the new name of someone who changes it while the list loads', async () => {
  const server = await openPageOf('maya');
  const theo = await addOtherPerson(server, 'theo');
  const { block, blocks } = await import('./blocks.ts');
  await (await import('../hub/chatHub.ts')).startHub();
  await block(theo.id);
  blocks.forget();
  const requests = intercept('/api/blocks', async send => {
    const answer = await send();
    if (requests.mock.calls.length > 1) return answer;
    await theo.request('PATCH', '/api/me', { displayName: 'Theodore' });
    await vi.waitFor(() => expect(requests).toHaveBeenCalledTimes(2));
    return answer;
  });
  blocks.start();
  await vi.waitFor(() => expect(blocks.items()[0]?.displayName).toBe('Theodore'), 5_000);
  await closePage(server);
});
