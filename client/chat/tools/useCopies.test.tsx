// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { wait } from '#core/async.ts';
import { changeTimeouts, intercept } from '#core/testing/page.ts';
import { click, openPageForEach, render, unmount, waitForText } from '#core/testing/screen.ts';

openPageForEach('maya');

test('sends one request at a time for a list that cannot be loaded, however often the user retries, and none after the list is closed', async () => {
  const { startHub } = await import('#core/hub/chatHub.ts');
  const { SavedTab } = await import('./tabs/SavedTab.tsx');
  await startHub();
  const asked = intercept('/api/me/saved', async () => new Response('{}', { status: 500 }));
  changeTimeouts(ms => (ms < 1_000 || ms > 10_000 ? ms : 200));
  render(() => <SavedTab channelNames={new Map()} people={new Map()} onJump={() => undefined} />);
  await waitForText('Could not load your saved messages.');
  for (let presses = 0; presses < 5; presses += 1) await click('Retry');
  const triesIn = async (ms: number) => {
    const before = asked.mock.calls.length;
    await wait(ms);
    return asked.mock.calls.length - before;
  };
  expect(await triesIn(600)).toBeLessThan(5);
  unmount();
  await triesIn(50);
  expect(await triesIn(600)).toBe(0);
});
