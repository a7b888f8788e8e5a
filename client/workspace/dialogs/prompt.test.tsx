// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { intercept } from '#core/testing/page.ts';
import { eachOnPageOf, fill, press, see, show } from '#core/testing/screen.ts';

eachOnPageOf('maya');

test('a server that is there only after its dialog was cancelled does not close the next one', async () => {
  const { default: Prompt } = await import('./Prompt.tsx');
  const { useServers } = await import('#core/servers/servers.ts');
  let answer: () => void = () => undefined;
  const isAwaited = new Promise<void>(resolve => {
    answer = resolve;
  });
  const making = intercept('/api/servers', send => isAwaited.then(send));
  const onClose = vi.fn();
  show(() => <Prompt kind="create-server" onClose={onClose} />);
  await fill('Server name', 'Treehouse');
  await press('Create');
  await vi.waitFor(() => expect(making).toHaveBeenCalled());
  show(() => <Prompt kind="join-server" onClose={onClose} />);
  await see('Join a server');
  answer();
  await vi.waitFor(() => expect(useServers.getState().servers).toHaveLength(1));
  await new Promise(resolve => setTimeout(resolve));
  expect(onClose).not.toHaveBeenCalled();
});
