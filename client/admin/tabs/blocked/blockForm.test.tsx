// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { holdBack, intercept } from '#core/testing/page.ts';
import { eachOnPageOf, fieldOf, fill, press, see, show } from '#core/testing/screen.ts';
import { unlocked } from '../../testing/unlocked.ts';

eachOnPageOf('maya');

test('blocks an address once, even if the first answer was lost, so that unblocking it once is enough', async () => {
  const { adminApi } = await import('../../adminApi.ts');
  const { BlockForm } = await import('./BlockForm.tsx');
  const run = await unlocked();
  show(() => <BlockForm run={run} onBlocked={() => undefined} />);
  await fill('Address or range', '203.0.113.7');
  let isLost = false;
  intercept('/api/admin/blocked-addresses', async send => {
    const answer = await send();
    // Only the request that blocks the address is answered with 204.
    if (isLost || answer.status !== 204) return answer;
    isLost = true;
    throw new TypeError('Failed to fetch');
  });
  await press('Block');
  await see('Cannot reach the Quorvel server.');
  await press('Block');
  await expect.poll(async () => (await fieldOf('Address or range')).value).toBe('');
  expect(await run(adminApi.adminBlockedAddresses)).toHaveLength(1);
});

test('blocks two addresses if the second is typed while the first is being sent', async () => {
  const { adminApi } = await import('../../adminApi.ts');
  const { BlockForm } = await import('./BlockForm.tsx');
  const run = await unlocked();
  show(() => <BlockForm run={run} onBlocked={() => undefined} />);
  const { sent, letGo } = holdBack('/api/admin/blocked-addresses');
  for (const address of ['203.0.113.7', '203.0.113.8']) {
    await fill('Address or range', (await fieldOf('Address or range')).value + address);
    await press('Block');
    await vi.waitFor(() => expect(sent).toHaveBeenCalled());
  }
  letGo();
  await expect.poll(() => run(adminApi.adminBlockedAddresses)).toHaveLength(2);
});
