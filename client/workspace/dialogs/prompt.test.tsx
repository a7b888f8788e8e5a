// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { delayRequests } from '#core/testing/page.ts';
import { click, fill, openPageForEach, render, waitForText } from '#core/testing/screen.ts';

openPageForEach('maya');

test('a server that is created after its dialog was cancelled does not close the next dialog', async () => {
  const { default: Prompt } = await import('./Prompt.tsx');
  const { useServers } = await import('#core/servers/servers.ts');
  // Holds back the answer to the create request until `release` is called.
  const { sent, release } = delayRequests('/api/servers');
  const onClose = vi.fn();
  render(() => <Prompt kind="create-server" onClose={onClose} />);
  await fill('Server name', 'Treehouse');
  await click('Create');
  await vi.waitFor(() => expect(sent).toHaveBeenCalled());
  // Takes the place of the first dialog with the same `onClose`, so a late call from either one
  // would be noticed.
  render(() => <Prompt kind="join-server" onClose={onClose} />);
  await waitForText('Join a server');
  release();
  await vi.waitFor(() => expect(useServers.getState().servers).toHaveLength(1));
  // Gives code that continues after the server was added a turn to run. Without it, the check
  // could pass too early.
  await new Promise(resolve => setTimeout(resolve));
  expect(onClose).not.toHaveBeenCalled();
});
