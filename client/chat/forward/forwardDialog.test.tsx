// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import type { DirectConversation } from '#contract/chat/direct.ts';
import type { ChannelMessage, OutgoingAttachment } from '#contract/chat/messages.ts';
import { click, fill, findField, openPageForEach, render, waitForText } from '#core/testing/screen.ts';

openPageForEach('maya');

/** Opens the dialog with two channels. `onPost` is called for each post. It may throw, or change the messages. */
async function openDialog(
  onPost: (posted: readonly string[], messages: ChannelMessage[]) => void,
  attachment: OutgoingAttachment | null = null,
) {
  const { api } = await import('#core/requests/api.ts');
  const { useChat } = await import('#core/messages/chat.ts');
  const { useServers } = await import('#core/servers/servers.ts');
  const { default: ForwardDialog } = await import('./ForwardDialog.tsx');
  const attic = await api.createServer('Attic', '#ff8552');
  const names = new Map<string, string>();
  for (const name of ['menu', 'garden'])
    names.set((await api.createChannel(attic.id, name, 'Text')).id, name);
  useServers.setState({ servers: [attic], loaded: true });
  const authorId = (await api.me()).id;
  const messages: ChannelMessage[] = [];
  const posted: string[] = [];
  useChat.setState({
    connected: true,
    since: async () => messages,
    async forward(channelId, content, _, forwardedFromName) {
      posted.push(names.get(channelId) ?? '');
      messages.push({ id: 7 + posted.length, authorId, content, forwardedFromName } as ChannelMessage);
      onPost(posted, messages);
    },
    send: async () => undefined,
  });
  const source = { content: 'Soup', attachment, authorName: 'Sam' };
  const onClose = vi.fn();
  const open = () => render(() => <ForwardDialog source={source} onClose={onClose} />);
  open();
  return { open, onClose, posted };
}

async function selectDestination(name: string): Promise<void> {
  await waitForText(name);
  const rows = [...document.querySelectorAll<HTMLElement>('[role=option]')];
  rows.find(({ textContent }) => textContent?.includes(name))?.click();
}

async function forwardTo(place: string): Promise<void> {
  await selectDestination(place);
  await click('Send (1)');
}

test.each([
  { isClosed: true, others: [] },
  { isClosed: false, others: ['garden'] },
  { isClosed: true, others: ['garden'] },
])(
  'after a lost response, locks the comment and does not forward the message twice: %j',
  async ({ isClosed, others }) => {
    const { Failure, UNREACHABLE_TEXT } = await import('#core/requests/failure.ts');
    const { open, onClose, posted } = await openDialog(({ length }) => {
      if (length === 1) throw new Failure('unknown', UNREACHABLE_TEXT);
    });
    await fill('Add an optional message', 'With bread!');
    await forwardTo('menu');
    await waitForText(UNREACHABLE_TEXT);
    const { readOnly, disabled } = await findField('Add an optional message');
    expect({ readOnly, disabled }).toEqual({ readOnly: true, disabled: false });
    if (isClosed) {
      await click('Close');
      open();
    } else await selectDestination('menu');
    for (const place of [...others, 'menu']) {
      onClose.mockClear();
      await forwardTo(place);
      await vi.waitFor(() => expect(onClose).toHaveBeenCalled());
      open();
    }
    expect(posted).toEqual(['menu', ...others]);
  },
);

test('does not mistake another forwarded picture for the one whose response was lost', async () => {
  const { Failure, UNREACHABLE_TEXT } = await import('#core/requests/failure.ts');
  const { onClose, posted } = await openDialog(
    ({ length }, messages) => {
      if (length > 1) return;
      messages.push({ ...messages.pop(), attachmentUrl: '/another' } as ChannelMessage);
      throw new Failure('unknown', UNREACHABLE_TEXT);
    },
    { url: '/soup', name: 'soup.jpg', type: 'image/jpeg', size: 7 },
  );
  await forwardTo('menu');
  await waitForText(UNREACHABLE_TEXT);
  await click('Send (1)');
  await vi.waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(posted).toEqual(['menu', 'menu']);
});

test.each([
  ['refused', false],
  ['refused', true],
  ['unknown', true],
] as const)(
  'after forwarding to one of two channels has failed (%s), the message can be forwarded to the other one a second time (dialog closed: %s)',
  async (failureKind, isClosed) => {
    const { Failure } = await import('#core/requests/failure.ts');
    const { open, onClose, posted } = await openDialog(places => {
      if (places.at(-1) === 'garden') throw new Failure(failureKind, 'Only the gardeners write here.');
    });
    await selectDestination('menu');
    await selectDestination('garden');
    await click('Send (2)');
    await waitForText('Only the gardeners write here.');
    if (isClosed) {
      await click('Close');
      open();
    } else await selectDestination('garden');
    onClose.mockClear();
    await forwardTo('menu');
    await vi.waitFor(() => expect(onClose).toHaveBeenCalled());
    expect(posted).toEqual(['menu', 'garden', 'menu']);
  },
);

test('destinations keep their positions while messages arrive', async () => {
  const { conversations } = await import('#core/messages/conversations.ts');
  const [sam, noor, theo] = ['Sam', 'Noor', 'Theo'].map(
    name => ({ id: name, user: { id: name, displayName: name } }) as unknown as DirectConversation,
  ) as [DirectConversation, DirectConversation, DirectConversation];
  conversations.replace([sam, noor]);
  await openDialog(() => undefined);
  await waitForText('garden');
  const names = () => [...document.querySelectorAll('[role=option] b')].map(({ textContent }) => textContent);
  const before = names();
  expect(before.slice(0, 2)).toEqual(['Sam', 'Noor']);
  conversations.replace([theo, noor, sam]);
  await waitForText('Theo');
  expect(names()).toEqual([...before, 'Theo']);
});
