/*
 * Tests how a talk's state becomes tiles, how a picked tile is found again, and how wide tiles are
 * in a given box.
 */
import { expect, test } from 'vitest';
import { findPickedTile, getTalkTiles } from './tiles.ts';
import { getTileWidth } from './tileWidth.ts';

/**
 * Only the id matters to these tests, so a plain object stands for a stream.
 */
const stream = (id: string) => ({ id }) as MediaStream;
const EMPTY_ROOM = {
  ownId: 'sam',
  selfVideo: null,
  selfScreen: null,
  userIds: { c1: 'maya', c2: 'theo' },
  videoStreams: {},
  screenStreams: {},
  watchedScreenIds: [],
  hiddenVideoUsers: [],
};

test('everyone has a tile for each of their videos, or one with their avatar', () => {
  const shown = {
    ...EMPTY_ROOM,
    selfScreen: stream('mine'),
    videoStreams: { c1: stream('camera') },
    screenStreams: { c1: stream('film') },
  };
  const idsOf = (change: object) => getTalkTiles({ ...shown, ...change }).map(({ id }) => id);
  expect(idsOf({})).toEqual(['self-screen', 'c1-camera', 'c1-screen', 'c2-face']);
  // Hiding a person's video removes their camera and their screen, and leaves one tile with their
  // face.
  expect(idsOf({ hiddenVideoUsers: ['maya'] })).toEqual(['self-screen', 'c1-face', 'c2-face']);

  const waiting = (watchedScreenIds: string[]) =>
    getTalkTiles({ ...shown, watchedScreenIds }).flatMap(tile => (tile.awaitsWatching ? [tile.id] : []));
  expect(waiting([])).toEqual(['c1-screen']);
  // A watched screen is stored as its user's id and its stream's id, separated by a space.
  expect(waiting(['maya film'])).toEqual([]);
});

test('the picked tile stays in focus when its owner reconnects under another id', () => {
  const film = { screenStreams: { c1: stream('film') } };
  const picked = getTalkTiles({ ...EMPTY_ROOM, ...film }).find(({ kind }) => kind === 'screen');
  if (!picked) throw new Error('There is no screen.');
  // Maya's connection changes from c1 to c9, while her user id and the stream's id stay the same.
  const back = { userIds: { c2: 'theo', c9: 'maya' }, screenStreams: { c9: stream('film') } };
  expect(findPickedTile(getTalkTiles({ ...EMPTY_ROOM, ...back }), picked)?.id).toBe('c9-screen');
  expect(findPickedTile(getTalkTiles(EMPTY_ROOM), picked)).toBeUndefined();
});

// For five tiles in 1000 by 500, three columns give (1000 - 20) / 3 = 326.66 after rounding down,
// while two columns only give 284.44 because of the height. For nine even tiles, three columns
// give 220, which is at least 90% of the widest 234.66. Five even tiles fall back to the widest,
// as a single row or column would be far too small.
test.each([
  { count: 1, width: 1600, height: 900, expected: 1600 },
  { count: 2, width: 1610, height: 600, expected: 800 },
  { count: 2, width: 400, height: 900, expected: 400 },
  // Tiles are larger in three columns and two rows than in two columns and three rows.
  { count: 5, width: 1000, height: 500, expected: 326.66 },
  // Tiles are larger in two columns, with one left over, than in three full rows of three.
  { count: 9, width: 680, height: 700, expected: 234.66 },
  { count: 9, width: 680, height: 700, isEven: true, expected: 220 },
  { count: 2, width: 1410, height: 800, isEven: true, expected: 700 },
  { count: 5, width: 1000, height: 500, isEven: true, expected: 326.66 },
])(
  '$count tiles in a box of $width by $height are $expected wide',
  ({ count, width, height, isEven, expected }) => {
    expect(getTileWidth(count, { width, height, gap: 10 }, isEven)).toBe(expected);
  },
);
