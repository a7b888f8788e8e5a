// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { LocalServer } from '../../../localserver/server.ts';
import type { Person } from '../../../localserver/testPerson.ts';
import { addOtherPerson, closePage, openPageOf } from '../testing/page.ts';

let server: LocalServer;
let sam: Person;
let convo: string;
let buzz: typeof import('./buzz.ts')['useBuzz'];
let people: typeof import('./blocks.ts');

beforeEach(async () => {
  server = await openPageOf('maya');
  const { api } = await import('../requests/api.ts');
  ({ useBuzz: buzz } = await import('./buzz.ts'));
  people = await import('./blocks.ts');
  const { startHub } = await import('../hub/chatHub.ts');
  sam = await addOtherPerson(server, 'sam');
  convo = (await api.openDm(sam.id)).id;
  await startHub();
  buzz.getState().start();
});
afterEach(async () => {
  document.body.replaceChildren();
  await closePage(server);
});

const shownFrom = () => buzz.getState().incoming?.from.userName;

test("hides a friend's buzz five seconds after the last one, and never shows the user's own", async () => {
  const everyone = new Set<string | undefined>();
  buzz.subscribe(({ incoming }) => everyone.add(incoming?.from.userName));
  await buzz.getState().send(convo);
  await sam.hub.invoke('BuzzDirect', convo);
  await vi.waitFor(() => expect([...everyone]).toEqual(['sam']));

  const before = buzz.getState().incoming;
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  await sam.hub.invoke('BuzzDirect', convo);
  // The server answers in real time. Only the notice's timer is fake.
  while (buzz.getState().incoming === before) await new Promise(setImmediate);
  vi.advanceTimersByTime(4_999);
  expect(shownFrom()).toBe('sam');
  vi.advanceTimersByTime(1);
  expect(shownFrom()).toBeUndefined();
});

test('hides the current buzz and stops the shaking when buzzes are switched off', async () => {
  document.body.innerHTML = '<div class="app-root"></div>';
  const isShaking = () => document.querySelector('.buzz-shake') !== null;
  const { useSettings } = await import('../settings/settings.ts');
  await sam.hub.invoke('BuzzDirect', convo);
  await vi.waitFor(() => expect([shownFrom(), isShaking()]).toEqual(['sam', true]));
  useSettings.getState().update({ buzzNotifications: false });
  expect([shownFrom(), isShaking()]).toEqual([undefined, false]);
});

test('applies a block from another window, until it is removed', async () => {
  const stop = people.blocks.start();
  const { api } = await import('../requests/api.ts');
  const isBlocked = () => (people.blocks.now() ?? []).some(({ id }) => id === sam.id);
  await api.block(sam.id);
  await vi.waitFor(() => expect(isBlocked()).toBe(true));
  await api.unblock(sam.id);
  await vi.waitFor(() => expect(isBlocked()).toBe(false));
  stop();
});

test('keeps a block until it is removed, and rejects if the server refuses a block', async () => {
  const names = () => (people.blocks.now() ?? []).map(({ userName }) => userName);
  await people.block(sam.id);
  expect(names()).toEqual(['sam']);
  await expect(people.block('nobody')).rejects.toThrow();
  expect(names()).toEqual(['sam']);
  await people.unblock(sam.id);
  expect(names()).toEqual([]);
  await people.blocks.reload();
  expect(people.blocks.now()).toEqual([]);
});
