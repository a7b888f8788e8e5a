// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import type { ChannelMessage } from '#contract/chat/messages.ts';
import { eachOnPageOf, fieldOf, press, see, show } from '#core/testing/screen.ts';

eachOnPageOf('maya');

test('a message whose answer got lost is not forwarded twice, and takes no comment any more', async () => {
  const { api } = await import('#core/requests/api.ts');
  const { useChat } = await import('#core/messages/chat.ts');
  const { useServers } = await import('#core/servers/servers.ts');
  const { Failure, UNREACHABLE } = await import('#core/requests/failure.ts');
  const { default: ForwardDialog } = await import('./ForwardDialog.tsx');
  const attic = await api.createServer('Attic', '#ff8552');
  await api.createChannel(attic.id, 'menu', 'Text');
  useServers.setState({ servers: [attic], loaded: true });
  const authorId = (await api.me()).id;
  const posted: ChannelMessage[] = [];
  const onClose = vi.fn();
  useChat.setState({
    connected: true,
    since: async () => posted,
    async forward(_, content, __, forwardedFromName) {
      posted.push({ id: 7 + posted.length, authorId, content, forwardedFromName } as ChannelMessage);
      if (posted.length === 1) throw new Failure('unknown', UNREACHABLE);
    },
    send: async () => undefined,
  });
  const source = { content: 'Soup', attachment: null, authorName: 'Sam' };
  show(() => <ForwardDialog source={source} onClose={onClose} />);
  await see('menu');
  const row = [...document.querySelectorAll<HTMLElement>('[role=option]')].find(one =>
    one.textContent?.includes('menu'),
  );
  row?.click();
  await press('Send (1)');
  await vi.waitFor(() => expect(posted).toHaveLength(1));
  await see(UNREACHABLE);
  expect((await fieldOf('Add an optional message')).disabled).toBe(true);
  await press('Send (1)');
  await vi.waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(posted).toHaveLength(1);
});
