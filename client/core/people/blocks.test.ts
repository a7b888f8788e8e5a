// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { addNeighbour, closePage, intercept, openPage, openPageOf } from '../testing/page.ts';

test('whom one has blocked stays so on a new page, until the server answers otherwise', async () => {
  const server = await openPageOf('maya');
  const { id } = await addNeighbour(server, 'theo');
  await (await import('./blocks.ts')).block(id);

  openPage(server);
  const line = intercept('/api/blocks', async () => new Response(null, { status: 503 }));
  const { blocks, isBlocked } = await import('./blocks.ts');
  await (await import('../session/auth.ts')).useAuth.getState().bootstrap();
  await blocks.reload();
  expect(isBlocked(id)).toBe(true);
  line.mockImplementation(async () => Response.json([]));
  await blocks.reload();
  expect(isBlocked(id)).toBe(false);
  await closePage(server);
});
