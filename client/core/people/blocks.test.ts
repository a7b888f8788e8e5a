// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { addOtherPerson, closePage, intercept, openPageOf } from '../testing/page.ts';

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
