/*
 * Checks with five records of three people that duplicates are merged, strangers dropped and the
 * rest sorted.
 */
import { expect, test } from 'vitest';
import { getPastPlayers } from './pastPlayers.ts';

test('lists each person once, with the longest play time that any server has recorded', () => {
  const played = (userId: string, minutes: number) => ({
    userId,
    minutes,
    game: 'Moth Hotel',
    lastPlayedAt: '',
  });
  // The longer record comes second for theo and first for ada, so both replacing and keeping are
  // covered.
  const records = [
    played('theo', 20),
    played('ada', 90),
    played('theo', 300),
    played('ada', 10),
    played('stranger', 900),
  ];
  const friends = ['theo', 'ada'];
  expect(
    getPastPlayers(records, id => friends.includes(id)).map(({ userId, minutes }) => [userId, minutes]),
  ).toEqual([
    ['theo', 300],
    ['ada', 90],
  ]);
});
