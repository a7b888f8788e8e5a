// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createQueue } from '../async.ts';
import { api } from '../requests/api.ts';
import { pushMutedChannels, syncMutedChannels } from './mutedSync.ts';
import { useSettings } from './settings.ts';

/** The server's list. Its responses can be delayed. */
const server = { list: [] as readonly string[], delay: 0, sent: [] as (readonly string[])[] };
const answered = () => new Promise(resolve => setTimeout(resolve, server.delay));

vi.mock('../requests/api.ts', () => ({
  api: {
    muted: vi.fn(async () => {
      const list = server.list;
      await answered();
      return list;
    }),
    setMuted: vi.fn(async (ids: readonly string[]) => {
      await answered();
      server.sent.push(ids);
      server.list = ids;
    }),
  },
}));

const muted = () => useSettings.getState().mutedChannels;
const toggle = (id: string) => useSettings.getState().toggleMuteChannel(id);
const afterwards = () => vi.runAllTimersAsync();

beforeEach(() => {
  vi.useFakeTimers();
  localStorage.clear();
  useSettings.getState().update({ mutedChannels: [] });
  Object.assign(server, { list: [], delay: 0, sent: [] });
});
afterEach(() => vi.useRealTimers());

test('sends the final list once after a burst of changes', async () => {
  toggle('general');
  toggle('general');
  toggle('general');
  await vi.advanceTimersByTimeAsync(299);
  expect(server.sent).toEqual([]);
  await afterwards();
  expect(server.sent).toEqual([['general']]);
});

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

test('combines a change that could not be sent with what other devices have muted since', async () => {
  server.list = ['elsewhere'];
  vi.mocked(api.setMuted).mockRejectedValueOnce(new Error('offline'));
  toggle('general');
  await afterwards();
  expect(server.list).toEqual(['elsewhere']);
  server.list = ['elsewhere', 'on the phone'];
  syncMutedChannels();
  await afterwards();
  expect(server.list).toEqual(['elsewhere', 'on the phone', 'general']);
  expect(muted()).toEqual(server.list);

  toggle('elsewhere');
  server.list = ['elsewhere', 'general'];
  await afterwards();
  expect(server.list).toEqual(['general']);
  expect(muted()).toEqual(['general']);
});

test('sends the whole list once if an older version has only stored that something changed', async () => {
  useSettings.getState().update({ mutedChannels: ['general'] });
  localStorage.setItem('quorvel:mutesDirty', '1');
  server.list = ['unmuted here'];
  toggle('random');
  await afterwards();
  expect(server.list).toEqual(['general', 'random']);
  server.list = ['elsewhere'];
  syncMutedChannels();
  await afterwards();
  expect(muted()).toEqual(['elsewhere']);
});

test.each([
  ['is still unsent', 100],
  ['has been sent already', 1000],
])('a channel muted during a synchronisation stays muted when the mute %s', async (_when, delay) => {
  server.list = ['elsewhere'];
  server.delay = delay;
  syncMutedChannels();
  server.delay = 0;
  toggle('general');
  await afterwards();
  expect(muted()).toEqual(['elsewhere', 'general']);
  expect(server.list).toEqual(['elsewhere', 'general']);
});

test('a channel that is muted while a list is being sent is sent afterwards, even if its own request fails', async () => {
  server.delay = 1000;
  toggle('general');
  // The server's list has arrived, and the new one is being sent.
  await vi.advanceTimersByTimeAsync(1_400);
  vi.mocked(api.setMuted).mockRejectedValueOnce(new Error('offline'));
  toggle('random');
  await afterwards();
  expect(server.list).toEqual(['general', 'random']);
});

test.each([
  ['is being checked', ['general'], 500],
  ['was overwritten by another device', [], 0],
])('a channel that is unmuted again stays unmuted when the mute %s', async (_why, list, delay) => {
  toggle('general');
  await vi.advanceTimersByTimeAsync(1_900);
  expect(server.list).toEqual(['general']);
  Object.assign(server, { list, delay });
  toggle('general');
  await afterwards();
  expect([server.list, muted()]).toEqual([[], []]);
});

test('a mute that has not been sent yet survives the synchronisation of another window', async () => {
  vi.mocked(api.setMuted).mockRejectedValueOnce(new Error('offline'));
  toggle('general');
  await afterwards();

  vi.resetModules();
  const other = await import('./mutedSync.ts');
  toggle('random');
  other.syncMutedChannels();
  await afterwards();
  expect(server.list).toEqual(['general', 'random']);
  expect(muted()).toEqual(['general', 'random']);
});

test('if two windows send their lists at the same moment, the second one waits and then sends the current list', async () => {
  const enqueue = createQueue();
  vi.stubGlobal('navigator', {
    locks: { request: (_name: string, _options: unknown, step: () => Promise<void>) => enqueue(step) },
  });
  vi.resetModules();
  await import('./mutedSync.ts');
  const { useSettings: otherWindow } = await import('./settings.ts');
  server.delay = 1_000;
  toggle('general');
  await vi.advanceTimersByTimeAsync(400);
  // The older list is still being sent when the other window's list could overtake it.
  server.delay = 0;
  otherWindow.getState().toggleMuteChannel('random');
  await afterwards();
  expect(server.list).toEqual(['general', 'random']);
  vi.unstubAllGlobals();
});

test('sends a mute again that another device has overwritten with an older list', async () => {
  toggle('general');
  await vi.advanceTimersByTimeAsync(400);
  expect(server.list).toEqual(['general']);
  server.list = ['elsewhere'];
  await afterwards();
  expect(server.list).toEqual(['elsewhere', 'general']);
  expect(muted()).toEqual(['elsewhere', 'general']);
});

test('a failed push rejects, a failed synchronisation does not', async () => {
  vi.mocked(api.setMuted).mockRejectedValueOnce(new Error('offline'));
  toggle('general');
  const failed = expect(pushMutedChannels()).rejects.toThrow('offline');
  await afterwards();
  await failed;
  vi.mocked(api.muted).mockRejectedValueOnce(new Error('offline'));
  await expect(syncMutedChannels()).resolves.toBeUndefined();
});
