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

afterEach(() => vi.unstubAllGlobals());

test('keeps the sources in place when the list is updated, and ignores updates after the user has chosen', () => {
  let ask: (sources: readonly ScreenSource[], requestId: number) => void = () => undefined;
  const pick = vi.fn();
  vi.stubGlobal('quorvel', {
    screen: {
      pick,
      onSources(callback: typeof ask) {
        ask = callback;
      },
    },
  });
  subscribeScreenSources();
  const shown = () =>
    useScreenSources.getState().sources?.map(({ name, thumbnail, isClosed }) => [name, thumbnail, isClosed]);

  ask([source('Game'), source('Diary'), source('Mail')], 1);
  const withPictures = [source('Diary', 'data:diary'), source('Music', 'data:music'), source('Game')];
  ask(withPictures, 1);
  expect(shown()).toEqual([
    ['Game', '', undefined],
    ['Diary', 'data:diary', undefined],
    ['Mail', '', true],
    ['Music', 'data:music', undefined],
  ]);

  pickScreenSource('window:Game');
  ask(withPictures, 1);
  expect(shown()).toBeUndefined();
  ask(withPictures, 2);
  expect(shown()?.[0]).toEqual(['Diary', 'data:diary', undefined]);
  pickScreenSource(null);
  expect(pick.mock.calls).toEqual([
    ['window:Game', 1],
    [null, 2],
  ]);
});
