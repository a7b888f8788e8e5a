// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import type { ScreenSource } from '#contract/desktop.ts';
import { pickScreenSource, subscribeScreenSources, useScreenSources } from './screenSources.ts';

const source = (name: string, thumbnail = ''): ScreenSource => ({
  id: `window:${name}`,
  name,
  thumbnail,
  kind: 'window',
});

// Stubbed globals outlast the test that set them unless they are removed here.
afterEach(() => vi.unstubAllGlobals());

test('keeps the sources in place when the list is updated, and starts again with the next request', () => {
  // Holds a placeholder until subscribing hands over the real callback. Calling it then plays the
  // part of the desktop app sending a list.
  let ask: (sources: readonly ScreenSource[]) => void = () => undefined;
  const pick = vi.fn();
  vi.stubGlobal('quorvel', {
    screen: {
      pick,
      onSources(callback: typeof ask) {
        ask = callback;
      },
    },
  });
  // The stub has to exist before this call, because subscribing happens once per loaded module and
  // can't be repeated with another stub.
  subscribeScreenSources();
  const shown = () =>
    useScreenSources.getState().sources?.map(({ name, thumbnail, isClosed }) => [name, thumbnail, isClosed]);

  ask([source('Game'), source('Diary'), source('Mail')]);
  // Diary gains a picture, Music is new, Mail is missing and Game moves last.
  const withPictures = [source('Diary', 'data:diary'), source('Music', 'data:music'), source('Game')];
  ask(withPictures);
  expect(shown()).toEqual([
    ['Game', '', undefined],
    ['Diary', 'data:diary', undefined],
    ['Mail', '', true],
    ['Music', 'data:music', undefined],
  ]);

  // Choosing empties the store, so the same array sent again is taken in its own order, with Diary
  // first instead of Game.
  pickScreenSource('window:Game');
  expect(shown()).toBeUndefined();
  ask(withPictures);
  expect(shown()?.[0]).toEqual(['Diary', 'data:diary', undefined]);
  pickScreenSource(null);
  expect(pick.mock.calls).toEqual([['window:Game'], [null]]);
});
