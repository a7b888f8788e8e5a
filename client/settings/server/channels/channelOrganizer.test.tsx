// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { intercept } from '#core/testing/page.ts';
import { click, fill, findField, openPageForEach, render, waitForText } from '#core/testing/screen.ts';

openPageForEach('maya');

test('a delayed response to creating a channel does not close the form for the next one', async () => {
  const { api } = await import('#core/requests/api.ts');
  const { serverList } = await import('#core/servers/servers.ts');
  const { ChannelOrganizer } = await import('./ChannelOrganizer.tsx');
  const { id } = await api.createServer('House', '#ff8552');
  await api.createCategory(id, 'Evenings');
  await serverList.reload();
  render(() => <ChannelOrganizer serverId={id} />);
  const adders = () =>
    [...document.querySelectorAll('button')].filter(({ textContent }) => textContent === 'Add channel');
  await vi.waitFor(() => expect(adders()).toHaveLength(2));
  let answer: (() => void) | undefined;
  // Sends the request first, so the channel exists on the server while its response is held back.
  // Only the first response waits: once `answer` is set, later ones return directly.
  intercept(`/api/servers/${id}/channels`, async send => {
    const made = await send();
    if (answer) return made;
    return new Promise(resolve => {
      answer = () => resolve(made);
    });
  });
  adders()[0]?.click();
  await fill('Channel name', 'cellar');
  await click('Create');
  // Makes sure that the first response is being held before the second form opens.
  await vi.waitFor(() => expect(answer).toBeDefined());
  adders()[1]?.click();
  // An empty field shows that the second form has replaced the one with cellar in it.
  await vi.waitFor(async () => expect((await findField('Channel name')).value).toBe(''));
  await fill('Channel name', 'attic');
  answer?.();
  // Waits until nothing is busy, so that the late response has been handled before the typed text
  // is checked.
  await vi.waitFor(() => expect(document.querySelector('[aria-busy="true"]')).toBeNull());
  await waitForText('cellar');
  expect((await findField('Channel name')).value).toBe('attic');
});
