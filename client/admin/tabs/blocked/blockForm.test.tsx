// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { delayRequests } from '#core/testing/page.ts';
import { click, fill, findField, openPageForEach, render } from '#core/testing/screen.ts';
import { getAdminCall } from '../../testing/adminCall.ts';

openPageForEach('maya');

test('blocks two addresses if the second is typed while the first is being sent', async () => {
  const { adminApi } = await import('../../adminApi.ts');
  const { BlockForm } = await import('./BlockForm.tsx');
  // The same call serves the form and the final check of the list.
  const run = await getAdminCall();
  render(() => <BlockForm run={run} onBlocked={() => undefined} />);
  // Holds requests to this path until release() is called, so the loop runs while the first block
  // is still unanswered.
  const { sent, release } = delayRequests('/api/admin/blocked-addresses');
  for (const address of ['203.0.113.7', '203.0.113.8']) {
    await fill('Address or range', (await findField('Address or range')).value + address);
    await click('Block');
    await vi.waitFor(() => expect(sent).toHaveBeenCalled());
  }
  release();
  // Nothing waits for the released requests to finish, so the list is polled until it holds both
  // blocks.
  await expect.poll(() => run(adminApi.adminBlockedAddresses)).toHaveLength(2);
});
