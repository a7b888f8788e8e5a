// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { holdBack } from '#core/testing/page.ts';
import { eachOnPageOf, fill, press, see, show } from '#core/testing/screen.ts';

eachOnPageOf('maya');

test('a server that is created after its dialog was cancelled does not close the next dialog', async () => {
  const { default: Prompt } = await import('./Prompt.tsx');
  const { useServers } = await import('#core/servers/servers.ts');
  const { sent, letGo } = holdBack('/api/servers');
  const onClose = vi.fn();
  show(() => <Prompt kind="create-server" onClose={onClose} />);
  await fill('Server name', 'Treehouse');
  await press('Create');
  await vi.waitFor(() => expect(sent).toHaveBeenCalled());
  show(() => <Prompt kind="join-server" onClose={onClose} />);
  await see('Join a server');
  letGo();
  await vi.waitFor(() => expect(useServers.getState().servers).toHaveLength(1));
  await new Promise(resolve => setTimeout(resolve));
  expect(onClose).not.toHaveBeenCalled();
});
