import { expect, test } from 'vitest';
import { watchActivityText } from './watchActivityText.ts';

test('names the first three episodes and counts the others', () => {
  const watched = (count: number) =>
    watchActivityText({
      title: 'Dark Matter',
      episodes: Array.from({ length: count }, (_, index) => ({ season: 1, episode: index + 1 })),
    });
  expect([watched(0), watched(3), watched(5)]).toEqual([
    'Watched Dark Matter',
    'Watched Dark Matter · S1E1, S1E2, S1E3',
    'Watched Dark Matter · S1E1, S1E2, S1E3 +2 more',
  ]);
});
