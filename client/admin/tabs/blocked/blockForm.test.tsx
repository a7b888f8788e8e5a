// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { delayRequests, intercept } from '#core/testing/page.ts';
import { click, fill, findField, openPageForEach, render, waitForText } from '#core/testing/screen.ts';
import { getAdminCall } from '../../testing/adminCall.ts';

openPageForEach('maya');

test('blocks an address once, even if the first response was lost, so that unblocking it once is enough', async () => {
  const { adminApi } = await import('../../adminApi.ts');
  const { BlockForm } = await import('./BlockForm.tsx');
  const run = await getAdminCall();
  render(() => <BlockForm run={run} onBlocked={() => undefined} />);
  await fill('Address or range', '203.0.113.7');
  let isLost = false;
  intercept('/api/admin/blocked-addresses', async send => {
    const answer = await send();
    // Only the request that blocks the address gets a response with status 204.
    if (isLost || answer.status !== 204) return answer;
    isLost = true;
    throw new TypeError('Failed to fetch');
  });
  await click('Block');
  await waitForText('Cannot reach the Quorvel server.');
  await click('Block');
  await expect.poll(async () => (await findField('Address or range')).value).toBe('');
  expect(await run(adminApi.adminBlockedAddresses)).toHaveLength(1);
});

test('blocks two addresses if the second is typed while the first is being sent', async () => {
  const { adminApi } = await import('../../adminApi.ts');
  const { BlockForm } = await import('./BlockForm.tsx');
  const run = await getAdminCall();
  render(() => <BlockForm run={run} onBlocked={() => undefined} />);
  const { sent, release } = delayRequests('/api/admin/blocked-addresses');
  for (const address of ['203.0.113.7', '203.0.113.8']) {
    await fill('Address or range', (await findField('Address or range')).value + address);
    await click('Block');
    await vi.waitFor(() => expect(sent).toHaveBeenCalled());
  }
  release();
  await expect.poll(() => run(adminApi.adminBlockedAddresses)).toHaveLength(2);
});
