// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { closePage, intercept, openPageOf } from '../testing/page.ts';

test('deleting something that is already deleted succeeds, except for a scheduled message that may have been posted', async () => {
  const server = await openPageOf('maya');
  const { api } = await import('./api.ts');
  const { id } = await api.createServer('Porch', '#3f8f6a');
  const { id: cellar } = await api.createChannel(id, 'cellar', 'Text');
  // The deletion really happens and only its answer is lost, so the page sees a failure although
  // the channel is gone.
  const requests = intercept(`/api/servers/${id}/channels/${cellar}`, async send => {
    await send();
    throw new TypeError('Failed to fetch');
  });
  await expect(api.deleteChannel(id, cellar)).rejects.toThrow('Cannot reach');
  // Requests pass normally from here on. The second deletion meets a channel that no longer
  // exists, and has to resolve all the same.
  requests.mockImplementation(send => send());
  await api.deleteChannel(id, cellar);
  await expect(api.unschedule('none')).rejects.toThrow('That message has already been sent or cancelled.');
  await closePage(server);
});
