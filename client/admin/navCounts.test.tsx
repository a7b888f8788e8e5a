// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { openPageForEach, render, unmount, waitForText } from '#core/testing/screen.ts';
import type { AdminCall } from './session/adminSession.ts';
import { getAdminCall } from './testing/adminCall.ts';

openPageForEach('maya');

test('a delayed response for a closed tab does not change the counts in the navigation', async () => {
  const run = await getAdminCall();
  const { OverviewTab } = await import('./tabs/overview/OverviewTab.tsx');
  const onCounts = vi.fn();
  let arrive: (() => void) | undefined;
  // Sends the real request, then withholds its answer until `arrive` is called, so the test
  // decides when the response lands.
  const late: AdminCall = async call => {
    const answer = await run(call);
    await new Promise<void>(resolve => {
      arrive = resolve;
    });
    return answer;
  };
  const overviewWith = (call: AdminCall) => () => (
    <OverviewTab run={call} peek={run} go={() => undefined} onCounts={onCounts} />
  );
  render(overviewWith(late));
  await vi.waitFor(() => expect(arrive).toBeDefined());
  // The order matters: the tab must be gone before its answer is released.
  unmount();
  arrive?.();
  render(overviewWith(run));
  await waitForText('Needs attention');
  await vi.waitFor(() => expect(onCounts).toHaveBeenCalled());
  // The second tab accounts for the one call, so two calls would mean that the closed tab had
  // reported as well.
  expect(onCounts).toHaveBeenCalledOnce();
});
