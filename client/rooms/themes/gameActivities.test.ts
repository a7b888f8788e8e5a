/*
 * Checks the order, counting and limit of the game list.
 */
import { expect, test } from 'vitest';
import { groupGameActivities } from './gameActivities.ts';

/**
 * The name doubles as the id, so a repeated name is a second connection. Ada counts only for
 * Minecraft, while Bo's first entry has no game and leaves his second one to count.
 */
const gamer = (name: string, game?: string) => ({ id: name, name, game });

test('sorts games by number of players, then by name, and counts each player once', () => {
  const gamers = [
    gamer('Ada', 'Minecraft'),
    gamer('Bo'),
    gamer('Cem', 'apex'),
    gamer('Ada', 'Tetris'),
    gamer('Bo', 'Zelda'),
    gamer('Dag', 'Zelda'),
  ];
  expect(groupGameActivities(gamers).map(({ game, players }) => [game, players.length])).toEqual([
    ['Zelda', 2],
    ['apex', 1],
    ['Minecraft', 1],
  ]);
  expect(groupGameActivities(gamers, 2)).toHaveLength(2);
});
