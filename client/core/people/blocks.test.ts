// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { addNeighbour, closePage, intercept, openPage, openPageOf } from '../testing/page.ts';

test('while the list of blocked people cannot be loaded, those known last stay so, and what one does counts', async () => {
  const server = await openPageOf('maya');
  const { id } = await addNeighbour(server, 'theo');
  await (await import('./blocks.ts')).block(id);

  openPage(server);
  const line = intercept('/api/blocks', async () => new Response(null, { status: 503 }));
  const { block, blocks, isBlocked, unblock } = await import('./blocks.ts');
  await (await import('../session/auth.ts')).useAuth.getState().bootstrap();
  await blocks.reload();
  expect(isBlocked(id)).toBe(true);
  await unblock(id);
  expect(isBlocked(id)).toBe(false);
  await block(id);
  expect(isBlocked(id)).toBe(true);
  line.mockImplementation(async () => Response.json([]));
  await blocks.reload();
  expect(isBlocked(id)).toBe(false);
  await closePage(server);
});
