// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { emitMissed } from '../hub/missed.ts';
import { renderHook } from '../testing/renderHook.ts';
import { useLoaded } from './useLoaded.ts';

/** A server that responds when the test calls its functions. */
function slowServer() {
  // Unanswered requests in order of arrival. `next` takes them out, so an empty array means that
  // nothing was requested beyond what the test has handled.
  const asked: { question: string; answer(words: string): void; fail(why: string): void }[] = [];
  return {
    /** Requests that wait for a response. */
    asked,
    load: (question: string) =>
      new Promise<string>((answer, reject) =>
        asked.push({ question, answer, fail: why => reject(new Error(why)) }),
      ),
    /** Returns the next request to arrive. */
    next: () => vi.waitFor(() => asked.shift() ?? expect.fail('Nothing was asked.')),
  };
}

function view(options: { readonly lingers?: boolean; readonly follow?: undefined } = {}) {
  const server = slowServer();
  // `stop` is declared below, but is read only when the hook subscribes, after both exist.
  const follow = vi.fn((_onChange: () => void) => stop);
  const stop = vi.fn();
  let key: string | null = 'bans';
  let version = 0;
  // Reads `key` when the request starts, so `question` shows which key was really asked for.
  const load = () => server.load(`${key}`);
  // `options` comes last, so that an explicit `follow: undefined` replaces the spy and gives a
  // view without live updates.
  const shown = renderHook(() => useLoaded(key, { load, follow, version, ...options }));
  return {
    ...server,
    stop,
    // Calls the newest callback that the hook has passed to `follow`, as a live event would.
    changeElsewhere: () => follow.mock.lastCall?.[0](),
    see: (data: string | undefined, error = '') =>
      vi.waitFor(() => expect(shown.current()).toMatchObject({ data, error })),
    now: shown.current,
    ask(next: string | null) {
      key = next;
      shown.rerender();
    },
    // A new version restarts the effect but keeps the loader and its data, because the key is the
    // same.
    count() {
      version += 1;
      shown.rerender();
    },
    close: shown.unmount,
  };
}

test('keeps loaded data when a later request fails, until another one succeeds', async () => {
  const { next, see, now, changeElsewhere, count, close, stop } = view();
  (await next()).fail('The server sleeps.');
  await see(undefined, 'The server sleeps.');
  void now().reload();
  (await next()).answer('Theo');
  await see('Theo');
  changeElsewhere();
  (await next()).fail('It sleeps again.');
  await see('Theo', 'It sleeps again.');
  void now().reload();
  (await next()).answer('Theo, Sam');
  await see('Theo, Sam');
  count();
  const newest = await next();
  await see('Theo, Sam');
  newest.answer('Sam');
  await see('Sam');
  // `count` has already unsubscribed once by restarting the effect. Without clearing, closing
  // would make it two calls.
  stop.mockClear();
  close();
  expect(stop).toHaveBeenCalledOnce();
});

test('never shows a response for another key, or an outdated one', async () => {
  const { next, see, now, ask, close } = view();
  const bans = await next();
  const { reload } = now();
  ask('log');
  const log = await next();
  expect(log.question).toBe('log');
  // The effect for `bans` has been cleaned up, so its loader no longer passes anything on to the
  // view.
  bans.answer('Theo');
  // Code that has waited for an action may still call the previous key's `reload`.
  void reload();
  void now().reload();
  const newer = await next();
  expect(newer.question).toBe('log');
  newer.answer('Sam was banned.');
  await see('Sam was banned.');
  // Request 1 for this key fails after request 2 was shown. As 1 is not newer than 2, even the
  // error stays hidden.
  log.fail('Too late.');
  // Lets the promise callbacks run first. Otherwise the check below could pass before a wrong
  // result had a chance to appear.
  await new Promise(resolve => setTimeout(resolve));
  await see('Sam was banned.');
  ask(null);
  await see(undefined);
  close();
});

test('a request that started before an action does not undo the result of the action', async () => {
  const { next, see, now, close } = view();
  const before = await next();
  now().replace('Theo');
  await see('Theo');
  // `replace` interrupted a running request, whose response might have held other people's
  // changes, so the loader asks again by itself.
  const after = await next();
  before.answer('');
  await new Promise(resolve => setTimeout(resolve));
  await see('Theo');
  after.answer('Theo, Sam');
  await see('Theo, Sam');
  close();
});

test('adds an older page only to the list that it was requested for', async () => {
  const { next, see, now, close } = view();
  (await next()).answer('Theo');
  await see('Theo');
  await now().extend(async shown => `${shown}, Sam`);
  await see('Theo, Sam');
  const { extend, reload } = now();
  let arrive: (page: string) => void = () => undefined;
  // `extend` calls its function at once, so `arrive` is set before the next line. The older page
  // is tied to the data shown now, `Theo`; once `Ada` has replaced it, the page is discarded.
  const older = extend(() => new Promise(resolve => (arrive = resolve)));
  void reload();
  (await next()).answer('Ada');
  await see('Ada');
  arrive('Theo, Sam, Noor');
  await older;
  await see('Ada');
  close();
});

test('with `lingers`, the data of the old key stays until the request for the new key is answered or fails', async () => {
  const { next, see, now, ask, close } = view({ lingers: true });
  (await next()).answer('Theo');
  await see('Theo');
  ask('log');
  // Checked right after the key change: the stored answer still belongs to `bans`, so its data is
  // lent to `log` and marked as earlier.
  expect(now()).toMatchObject({ data: 'Theo', isEarlier: true });
  // Nothing is added to data that is about to disappear.
  await now().extend(async () => 'Theo, Sam');
  expect(now().data).toBe('Theo');
  (await next()).answer('Sam was banned.');
  await see('Sam was banned.');
  expect(now().isEarlier).toBe(false);
  ask('roles');
  (await next()).fail('The server sleeps.');
  // A failure is stored under the new key as well, which ends the lingering: the error appears
  // without the old data.
  await see(undefined, 'The server sleeps.');
  close();
});

test('on reconnect, reloads only data that failed to load or is updated live', async () => {
  const { next, see, close, asked } = view({ follow: undefined });
  (await next()).fail('Cannot reach the Quorvel server.');
  await see(undefined, 'Cannot reach the Quorvel server.');
  emitMissed('return');
  (await next()).answer('Theo');
  await see('Theo');
  // The retry succeeded and nothing is followed, so there is neither a failure nor a missed live
  // change to catch up on.
  emitMissed('return');
  expect(asked).toEqual([]);
  close();

  const live = view();
  (await live.next()).answer('Theo');
  await live.see('Theo');
  // A sleep alone doesn't reload live data that has loaded; a return does.
  emitMissed('sleep');
  expect(live.asked).toEqual([]);
  emitMissed('return');
  (await live.next()).answer('Sam');
  await live.see('Sam');
  live.close();
});

test('accepts null as a response', async () => {
  // Only undefined means that nothing is loaded. A fallback that also replaced null would leave
  // `data` undefined here, and the wait would fail.
  const shown = renderHook(() => useLoaded('table', { load: async () => null }));
  await vi.waitFor(() => expect(shown.current().data).toBe(null));
  shown.unmount();
});
