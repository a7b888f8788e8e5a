/*
 * Checks how category and type affect each other and what they reset.
 */
import { expect, test } from 'vitest';
import { type BrowseChoices, chooseCategory, chooseKind, DEFAULT_CHOICES } from './browseChoices.ts';

/**
 * Differs from the defaults in genre, sort and page, so that a missing reset shows up.
 */
const browsed: BrowseChoices = { ...DEFAULT_CHOICES, genre: '18', sort: 'vote_average.desc', page: 4 };

test('choosing a category that only has shows switches from films to shows, and choosing films leaves that category', () => {
  const dramas = chooseCategory(browsed, 'k-drama');
  expect(dramas).toMatchObject({ kind: 'tv', genre: '', sort: 'popularity.desc', page: 1 });
  // With shows already selected, the kind needn't change, so the sort survives.
  expect(chooseCategory({ ...browsed, kind: 'tv' }, 'j-drama').sort).toBe('vote_average.desc');
  // Equals the defaults exactly, because the two steps together reset all that was changed above.
  expect(chooseKind(dramas, 'movie')).toEqual(DEFAULT_CHOICES);

  const anime = chooseCategory(browsed, 'anime');
  expect(anime).toMatchObject({ kind: 'movie', sort: 'vote_average.desc', genre: '', page: 1 });
  expect(chooseKind(chooseKind(anime, 'tv'), 'movie').category).toBe('anime');
});
