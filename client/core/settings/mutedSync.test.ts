// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { api } from '../requests/api.ts';
import { pushMutedChannels, syncMutedChannels } from './mutedSync.ts';
import { useSettings } from './settings.ts';

/** The server's list. Its responses can be delayed. */
const server = { list: [] as readonly string[], delay: 0, sent: [] as (readonly string[])[] };
/**
 * Even a delay of 0 goes through a timer, so with fake timers no response arrives until a test
 * advances them.
 */
const answered = () => new Promise(resolve => setTimeout(resolve, server.delay));

vi.mock('../requests/api.ts', () => ({
  api: {
    muted: vi.fn(async () => {
      // The list is read before the wait, so a slow response carries the state from the time of
      // the request.
      const list = server.list;
      await answered();
      return list;
    }),
    setMuted: vi.fn(async (ids: readonly string[]) => {
      // The list changes only after the wait. A push that a test makes fail replaces this whole
      // function once, so it leaves `sent` and `list` untouched.
      await answered();
      server.sent.push(ids);
      server.list = ids;
    }),
  },
}));

const muted = () => useSettings.getState().mutedChannels;
const toggle = (id: string) => useSettings.getState().toggleMuteChannel(id);
/**
 * Runs the pause after a toggle and the delayed responses, including timers that are set only
 * along the way.
 */
const afterwards = () => vi.runAllTimersAsync();

// Clearing the storage also removes the marks for unsent and synchronised lists, so each test
// starts as a device that has never synchronised.
beforeEach(() => {
  vi.useFakeTimers();
  localStorage.clear();
  useSettings.getState().update({ mutedChannels: [] });
  Object.assign(server, { list: [], delay: 0, sent: [] });
});
afterEach(() => vi.useRealTimers());

// Three toggles end with the channel muted. Each one restarts the pause of 300 ms, so at 299 ms
// nothing has been sent.
test('sends the final list once after a burst of changes', async () => {
  toggle('general');
  toggle('general');
  toggle('general');
  await vi.advanceTimersByTimeAsync(299);
  expect(server.sent).toEqual([]);
  await afterwards();
  expect(server.sent).toEqual([['general']]);
});

// An empty server list is ambiguous. On the first synchronisation it means that the server knows
// nothing yet, so the device sends its own. Once the synced mark is set, it means that everything
// was unmuted elsewhere, so the device clears its list.
test('sends mutes that an older version has stored only on this device, and after that uses the list of the server', async () => {
  useSettings.getState().update({ mutedChannels: ['old'] });
  syncMutedChannels();
  await afterwards();
  expect(server.list).toEqual(['old']);

  server.list = [];
  syncMutedChannels();
  await afterwards();
  expect(muted()).toEqual([]);

  server.list = ['elsewhere'];
  syncMutedChannels();
  await afterwards();
  expect(muted()).toEqual(['elsewhere']);
});

// The unsent mark is removed only after a successful push. It survives the failure here and makes
// the next synchronisation push instead of fetch.
test('changes that could not be sent yet win over the list of the server', async () => {
  vi.mocked(api.setMuted).mockRejectedValueOnce(new Error('offline'));
  toggle('general');
  await afterwards();
  server.list = ['elsewhere'];
  syncMutedChannels();
  await afterwards();
  expect([server.list, muted()]).toEqual([['general'], ['general']]);
});

// The toggle sets the unsent mark while the request is under way. `sync` checks the mark again
// after the response and drops the outdated list, then the delayed push sends the new one.
test('a channel muted during a synchronisation stays muted', async () => {
  server.list = ['elsewhere'];
  server.delay = 100;
  syncMutedChannels();
  toggle('general');
  await afterwards();
  expect([server.list, muted()]).toEqual([['general'], ['general']]);
});

// A caller of `pushMutedChannels` learns of the failure, while a synchronisation is retried later
// anyway and swallows it.
test('a failed push rejects, a failed synchronisation does not', async () => {
  vi.mocked(api.setMuted).mockRejectedValueOnce(new Error('offline'));
  await expect(pushMutedChannels()).rejects.toThrow('offline');
  vi.mocked(api.muted).mockRejectedValueOnce(new Error('offline'));
  await expect(syncMutedChannels()).resolves.toBeUndefined();
});
