import { expect, test } from 'vitest';
import { type BrowseChoices, chooseCategory, chooseKind, FIRST_CHOICES } from './browseChoices.ts';

const leafed: BrowseChoices = { ...FIRST_CHOICES, genre: '18', sort: 'vote_average.desc', page: 4 };

test('a category of shows leads away from the films, and films lead away from it', () => {
  const dramas = chooseCategory(leafed, 'k-drama');
  expect(dramas).toMatchObject({ kind: 'tv', genre: '', sort: 'popularity.desc', page: 1 });
  expect(chooseCategory({ ...leafed, kind: 'tv' }, 'j-drama').sort).toBe('vote_average.desc');
  expect(chooseKind(dramas, 'movie')).toEqual(FIRST_CHOICES);

  const anime = chooseCategory(leafed, 'anime');
  expect(anime).toMatchObject({ kind: 'movie', sort: 'vote_average.desc', genre: '', page: 1 });
  expect(chooseKind(chooseKind(anime, 'tv'), 'movie').category).toBe('anime');
});
