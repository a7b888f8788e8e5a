// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { wait } from '#core/async.ts';
import { addNeighbour, holdBack } from '#core/testing/page.ts';
import { eachOnPageOf, see, show } from '#core/testing/screen.ts';

const server = eachOnPageOf('maya');

/** Lists are higher than what can be seen of them, and go to their end. */
function haveHeight(): void {
  vi.spyOn(HTMLElement.prototype, 'clientHeight', 'get').mockReturnValue(600);
  vi.spyOn(HTMLElement.prototype, 'scrollHeight', 'get').mockReturnValue(4_000);
  vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect').mockImplementation(function (this: HTMLElement) {
    return new DOMRect(0, this.matches('[data-mid]') ? -2_000 : 0);
  });
}

test('a page that has just begun reads nothing before it knows what is unread, and opens there', async () => {
  const sam = await addNeighbour(server(), 'sam');
  const { api } = await import('#core/requests/api.ts');
  const { useChat } = await import('#core/messages/chat.ts');
  const { ChannelChat } = await import('./ChannelChat.tsx');
  const currentUser = await api.me();
  const [place] = await api.servers();
  const channel = (await api.serverChannels(place?.id ?? '')).find(({ type }) => type === 'Text');
  if (!channel) throw new Error('There is no channel.');
  const { id } = channel;
  const say = (text: string) => sam.hub.invoke('SendMessage', id, text, null, null);
  const onServer = async () => (await api.getUnread()).channels[id];
  await say('Read long ago.');
  await api.markChannelRead(id, (await api.history(id)).at(-1)?.id ?? 0);
  for (let number = 1; number <= 30; number += 1) await say(`Line ${number}.`);
  expect(await onServer()).toBe(30);

  haveHeight();
  const counts = holdBack('/api/me/unread');
  useChat.getState().start();
  useChat.getState().setActiveChannel(id);
  show(() => <ChannelChat channel={channel} currentUser={currentUser} usersById={new Map()} />);
  await see('Line 30.');
  await vi.waitFor(() => expect(counts.sent).toHaveBeenCalled());
  // Long enough to open the list.
  await wait(100);
  counts.letGo();
  await see('NEW');
  const rows = [...document.querySelectorAll('[data-mid]')].map(({ textContent }) => textContent);
  expect(rows.find(text => text.startsWith('NEW'))).toContain('Line 1.');
  await wait(100);
  expect([useChat.getState().unread[id], await onServer()]).toEqual([30, 30]);
});
