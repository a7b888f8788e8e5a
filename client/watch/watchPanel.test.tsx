// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { closePage, intercept, openPageOf } from '#core/testing/page.ts';
import { click, getScreenText, render, unmount, waitForText } from '#core/testing/screen.ts';

test('shows one error if the catalogue and the library fail for the same reason, and both can be retried', async () => {
  const server = await openPageOf('maya');
  const flooded = async () => Response.json({ error: 'The cellar is flooded.' }, { status: 500 });
  const catalog = intercept('/api/watch/catalog', flooded);
  const library = intercept('/api/watch/library', flooded);
  const { default: WatchPanel } = await import('./WatchPanel.tsx');
  render(WatchPanel);
  // Both requests must have been made before the messages are counted, or a single error could
  // merely mean that the second hadn't started.
  await expect.poll(() => [catalog, library].every(request => request.mock.calls.length > 0)).toBe(true);
  await waitForText('The cellar is flooded.');
  // Splitting around a text that occurs once gives two pieces, so a length of 2 means exactly one
  // message.
  await expect.poll(() => getScreenText().split('The cellar is flooded.')).toHaveLength(2);

  // Only the catalogue recovers here. The library still fails, so its error must now appear under
  // its own wording.
  catalog.mockImplementation(send => send());
  await click('Retry');
  await waitForText('Your saved titles could not be refreshed: The cellar is flooded.');
  library.mockImplementation(send => send());
  await click('Retry library');
  await expect.poll(getScreenText).not.toContain('The cellar is flooded.');

  // The view goes first, so that it is no longer mounted when its server closes.
  unmount();
  await closePage(server);
});
