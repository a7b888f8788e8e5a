import { expect, test } from 'vitest';
import { type BrowseChoices, chooseCategory, chooseKind, FIRST_CHOICES } from './browseChoices.ts';

const leafed: BrowseChoices = { ...FIRST_CHOICES, genre: '18', sort: 'vote_average.desc', page: 4 };

test('choosing a category that only has shows switches from films to shows, and choosing films leaves that category', () => {
  const dramas = chooseCategory(leafed, 'k-drama');
  expect(dramas).toMatchObject({ kind: 'tv', genre: '', sort: 'popularity.desc', page: 1 });
  expect(chooseCategory({ ...leafed, kind: 'tv' }, 'j-drama').sort).toBe('vote_average.desc');
  expect(chooseKind(dramas, 'movie')).toEqual(FIRST_CHOICES);

  const anime = chooseCategory(leafed, 'anime');
  expect(anime).toMatchObject({ kind: 'movie', sort: 'vote_average.desc', genre: '', page: 1 });
  expect(chooseKind(chooseKind(anime, 'tv'), 'movie').category).toBe('anime');
});
