/*
 * Checks the counts and the filter for deals on objects with just an `embed`.
 */
import { expect, it } from 'vitest';
import { dealCounts, isShown } from './DealTabs.tsx';

const loot = { embed: { category: 'loot' } } as const;
const game = { embed: { category: 'game' } } as const;
const talk = { embed: null };

it('counts the deals of each kind, and hides the other kinds when one is selected', () => {
  const messages = [loot, talk, game, loot];
  expect(dealCounts(messages).map(({ label, count }) => `${label} ${count}`)).toEqual([
    'Games 1',
    'DLC & Loot 2',
  ]);
  // `talk` stays because it has no category to compare.
  expect(messages.filter(message => isShown(message, 'loot'))).toEqual([loot, talk, loot]);
  // Kinds without posts are dropped, so no deals means no counts.
  expect(dealCounts([talk])).toEqual([]);
});
