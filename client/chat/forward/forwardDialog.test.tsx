// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import type { DirectConversation } from '#contract/chat/direct.ts';
import { click, fill, findField, openPageForEach, render, waitForText } from '#core/testing/screen.ts';

openPageForEach('maya');

/** Opens the dialog with two channels. `onForward` may throw, as if the server had refused the message. */
async function openDialog(onForward: (channel: string) => void = () => undefined) {
  const { api } = await import('#core/requests/api.ts');
  const { useChat } = await import('#core/messages/chat.ts');
  const { useServers } = await import('#core/servers/servers.ts');
  const { default: ForwardDialog } = await import('./ForwardDialog.tsx');
  const attic = await api.createServer('Attic', '#ff8552');
  // Maps the ids that the server assigns to names, so that the tests can expect readable texts.
  const names = new Map<string, string>();
  for (const name of ['menu', 'garden'])
    names.set((await api.createChannel(attic.id, name, 'Text')).id, name);
  useServers.setState({ servers: [attic], loaded: true });
  const posted: string[] = [];
  // Replaces the sending functions of the store, so that comments and messages are recorded in one
  // list, in the order in which they were posted.
  useChat.setState({
    async send(channelId, content) {
      posted.push(`${content} in ${names.get(channelId)}`);
    },
    async forward(channelId, content) {
      const name = names.get(channelId) ?? '';
      // Runs before the message is recorded, so a message that is refused doesn't appear in
      // `posted`.
      onForward(name);
      posted.push(`${content} in ${name}`);
    },
  });
  const source = { content: 'Soup', attachment: null, authorName: 'Sam' };
  const onClose = vi.fn();
  render(() => <ForwardDialog source={source} onClose={onClose} />);
  return { onClose, posted };
}

async function selectDestination(name: string): Promise<void> {
  // The channels are loaded after the dialog opens, so the row may not exist yet.
  await waitForText(name);
  const rows = [...document.querySelectorAll<HTMLElement>('[role=option]')];
  rows.find(({ textContent }) => textContent?.includes(name))?.click();
}

test('after a refusal, keeps the comment and sends only what is missing', async () => {
  const { Failure } = await import('#core/requests/failure.ts');
  // Read by the callback on each forward, so changing it later lifts the slowmode for the retry.
  let isSlow = true;
  const { onClose, posted } = await openDialog(channel => {
    if (channel === 'garden' && isSlow) throw new Failure('refused', 'Slowmode is on.');
  });
  await fill('Add an optional message', 'With bread!');
  await selectDestination('menu');
  await selectDestination('garden');
  await click('Send (2)');
  // The name is in front because two destinations were selected.
  await waitForText('garden: Slowmode is on.');
  expect((await findField('Add an optional message')).value).toBe('With bread!');
  expect(onClose).not.toHaveBeenCalled();
  isSlow = false;
  // The count shows that `menu` was deselected after its success and only `garden` is left.
  await click('Send (1)');
  await vi.waitFor(() => expect(onClose).toHaveBeenCalled());
  // The comment in `garden` was posted before the message was refused. It appears once, because
  // the retry only adds the message.
  expect(posted).toEqual(['With bread! in menu', 'Soup in menu', 'With bread! in garden', 'Soup in garden']);
});

test('destinations keep their positions while messages arrive', async () => {
  const { conversations } = await import('#core/messages/conversations.ts');
  const [sam, noor, theo] = ['Sam', 'Noor', 'Theo'].map(
    name => ({ id: name, user: { id: name, displayName: name } }) as unknown as DirectConversation,
  ) as [DirectConversation, DirectConversation, DirectConversation];
  // Filled before the dialog opens, so that Sam and Noor are in the first order that it shows.
  conversations.replace([sam, noor]);
  await openDialog();
  await waitForText('garden');
  const names = () => [...document.querySelectorAll('[role=option] b')].map(({ textContent }) => textContent);
  const before = names();
  // Only the first two rows are people. The channels follow them.
  expect(before.slice(0, 2)).toEqual(['Sam', 'Noor']);
  // Adds Theo at the top and swaps the other two. The old rows must not move, and Theo must come
  // last, even after the channels.
  conversations.replace([theo, noor, sam]);
  await waitForText('Theo');
  expect(names()).toEqual([...before, 'Theo']);
});
