// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { inTurn } from '../async.ts';
import { api } from '../requests/api.ts';
import { pushMutedChannels, syncMutedChannels } from './mutedSync.ts';
import { useSettings } from './settings.ts';

/** The server's list, and a way to hold its answers back. */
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

test('a burst of toggles sends the final list once', async () => {
  toggle('general');
  toggle('general');
  toggle('general');
  await vi.advanceTimersByTimeAsync(299);
  expect(server.sent).toEqual([]);
  await afterwards();
  expect(server.sent).toEqual([['general']]);
});

test('mutes from before the server kept them are carried over once; later the server decides', async () => {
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

test('a change that could not be sent wins over the server at the next synchronisation', async () => {
  server.list = ['elsewhere'];
  vi.mocked(api.setMuted).mockRejectedValueOnce(new Error('offline'));
  toggle('general');
  await afterwards();
  expect(server.list).toEqual(['elsewhere']);
  syncMutedChannels();
  await afterwards();
  expect(server.list).toEqual(['general']);
});

test.each([
  ['is still unsent', 100],
  ['has been sent already', 1000],
])('a channel muted while the lists are compared stays muted when the mute %s', async (_when, delay) => {
  server.list = ['elsewhere'];
  server.delay = delay;
  syncMutedChannels();
  server.delay = 0;
  toggle('general');
  await afterwards();
  expect(muted()).toEqual(['general']);
  expect(server.list).toEqual(['general']);
});

test('a channel muted while an older list is being sent is still sent later, even if its own request fails', async () => {
  server.delay = 1000;
  toggle('general');
  await vi.advanceTimersByTimeAsync(400);
  vi.mocked(api.setMuted).mockRejectedValueOnce(new Error('offline'));
  toggle('random');
  await afterwards();
  expect(server.list).toEqual(['general']);
  syncMutedChannels();
  await afterwards();
  expect(server.list).toEqual(['general', 'random']);
});

test('a mute that is not sent yet survives the synchronisation of another window', async () => {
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

test('of two windows that send their lists at the same moment, the later one waits and sends what holds then', async () => {
  const exclusive = inTurn();
  vi.stubGlobal('navigator', {
    locks: { request: (_name: string, _options: unknown, step: () => Promise<void>) => exclusive(step) },
  });
  vi.resetModules();
  await import('./mutedSync.ts');
  const { useSettings: otherWindow } = await import('./settings.ts');
  server.delay = 1_000;
  toggle('general');
  await vi.advanceTimersByTimeAsync(400);
  // The older list is still on its way when the other window's could overtake it.
  server.delay = 0;
  otherWindow.getState().toggleMuteChannel('random');
  await afterwards();
  expect(server.list).toEqual(['general', 'random']);
  vi.unstubAllGlobals();
});

test('a failed push reaches who asked for it, a failed synchronisation nobody', async () => {
  vi.mocked(api.setMuted).mockRejectedValueOnce(new Error('offline'));
  await expect(pushMutedChannels()).rejects.toThrow('offline');
  vi.mocked(api.muted).mockRejectedValueOnce(new Error('offline'));
  await expect(syncMutedChannels()).resolves.toBeUndefined();
});
