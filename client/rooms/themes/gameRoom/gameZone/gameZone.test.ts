/*
 * Checks the board's texts, its tile layout and the timing of its paintings. Before each test,
 * fake timers start and a fake canvas records the text of each `fillText` call in `written`, which
 * shows what the board has painted and when. The zone tests build a whole zone, feed it groups
 * made by `plays`, and move the clock by the repaint interval to let a waiting painting run.
 */
import { Group, Mesh } from 'three';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { getMeshes } from '#scene/models.ts';
import type { GameActivityGroup } from '../../gameActivities.ts';
import { createRoomKit } from '../../kit/roomKit.ts';
import { servePaintableCanvases } from '../../testing/paintableCanvases.ts';
import { gameInitials, getGenre, nameHue } from './boardText.ts';
import { buildGameZone } from './gameZone.ts';
import { layoutBoardTiles } from './nowPlayingBoard.ts';

/**
 * Emptied through its length and not replaced, because the canvas callback and the tests share
 * this one array.
 */
const written: string[] = [];
beforeEach(() => {
  vi.useFakeTimers();
  written.length = 0;
  servePaintableCanvases((call, ...values) => {
    if (call === 'fillText') written.push(String(values[0]));
  });
  // Every letter is 13 pixels wide.
  const { getContext } = document.createElement('canvas');
  Object.assign(getContext('2d') ?? {}, { measureText: (text: string) => ({ width: 13 * text.length }) });
  vi.stubGlobal('fetch', async () => Response.json({ appId: null, image: null }));
  // This class never calls `onload`, so a requested picture would stay in its loading state.
  vi.stubGlobal('Image', class {});
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const plays = (game: string, ...names: string[]): GameActivityGroup => ({
  game,
  players: names.map(name => ({ name })),
});

test('finds the genre, the initials and the colour for a game without a picture', () => {
  expect(['Call of Duty: Warzone', 'PUBG', 'Stardew Valley', 'Chess'].map(getGenre)).toEqual([
    'SHOOTER',
    'BATTLE ROYALE',
    'SANDBOX',
    'GAME',
  ]);
  expect(['Rocket League', 'Counter-Strike 2', 'tetris', ' .. '].map(gameInitials)).toEqual([
    'RL',
    'CS',
    'T',
    '',
  ]);
  // The hash starts at 7 and is multiplied by 31 before each character code is added: 'a' gives
  // 314, and 'ab' gives 9832 % 360 = 112.
  expect([nameHue('a'), nameHue('ab')]).toEqual([(7 * 31 + 97) % 360, ((7 * 31 + 97) * 31 + 98) % 360]);
});

test('up to three tiles are in one row, four are two by two, and more are in rows of three', () => {
  const rows = (count: number) => {
    const tiles = layoutBoardTiles(count, 956, 468, 18);
    return [...new Set(tiles.map(({ y }) => y))].map(y => tiles.filter(tile => tile.y === y).length);
  };
  expect([0, 1, 3, 4, 5].map(rows)).toEqual([[], [1], [3], [2, 2], [3, 2]]);
  expect(layoutBoardTiles(2, 956, 468, 18)[1]).toEqual({ x: 487, y: 0, width: 469, height: 468 });
});

test('the board counts players who do not fit, and is painted at most every three seconds', () => {
  const kit = createRoomKit(new Group(), new Group(), 7331);
  const zone = buildGameZone(kit);
  expect(written).toContain('Nobody is gaming right now');

  written.length = 0;
  // Three tiles are (956 - 36) / 3 = 306.67 wide, so a player's chip must end within 256.67 of the
  // tile's left edge. Maya and Sam end at 106 and 193. 'Barth…' is 78 wide and its chip ends at
  // 132, but the next one would end at 258, so two players remain.
  const games = [
    plays('Tetris', 'Maya', 'Sam'),
    plays('Chess', 'Bartholomew', 'Persephone', 'Theo'),
    plays('Go', 'Ines'),
  ];
  // The painting during construction has just started an interval, so both calls wait, and the
  // later one decides what is painted.
  zone.setGameActivities([plays('Go', 'Ines')]);
  zone.setGameActivities(games);
  expect(written).toEqual([]);
  vi.advanceTimersByTime(3000);
  expect(written.filter(text => text === 'NOW PLAYING')).toHaveLength(1);
  expect(written).toContain('6 in this room gaming');
  // Two short names fit next to each other, but only one long name fits.
  expect(written).toEqual(expect.arrayContaining(['Maya', 'Sam', 'Barth…', '+2']));
  expect(written).not.toContain('+1');

  written.length = 0;
  zone.setGameActivities(structuredClone(games));
  zone.setGameActivities([]);
  zone.dispose();
  vi.advanceTimersByTime(10_000);
  expect(written).toEqual([]);
  kit.dispose();
});

test('the board only sparkles while nobody is playing', () => {
  const root = new Group();
  const kit = createRoomKit(root, new Group(), 7331);
  const zone = buildGameZone(kit);
  const hidden = () => getMeshes(root).filter(mesh => mesh instanceof Mesh && !mesh.visible).length;
  expect(hidden()).toBe(0);
  // Once the interval is over, the next request paints at once, so the sparkles are hidden without
  // moving the clock again.
  vi.advanceTimersByTime(3000);
  zone.setGameActivities([plays('Go', 'Ines')]);
  expect(hidden()).toBe(1);
  zone.dispose();
});
