/*
 * Generates several hundred titles by combining short word lists. Every choice is arithmetic on an
 * index, so names, genres, scores and release dates are the same on each start, and only the
 * episode dates move with today. Changing the length or order of a list changes many titles at
 * once.
 */
import type { WatchCategory, WatchKind } from '#contract/library/watch.ts';
import { aired, type Given, season } from './catalogTitle.ts';

const ADJECTIVES = [
  'Quiet',
  'Borrowed',
  'Crooked',
  'Midnight',
  'Paper',
  'Almost',
  'Honest',
  'Left-handed',
  'Second-hand',
  'Invisible',
  'Reluctant',
  'Singing',
];
const NOUNS = [
  'Umbrella',
  'Orchestra',
  'Postman',
  'Bicycle',
  'Bakery',
  'Ferry',
  'Piano',
  'Garden',
  'Suitcase',
  'Lantern',
  'Radio',
  'Staircase',
  'Harbor',
  'Librarian',
  'Snowman',
  'Telescope',
  'Cartographer',
  'Choir',
  'Weathercock',
  'Teapot',
];
const PLOTS = [
  'It was supposed to be a quiet week.',
  'Two neighbours share a wall, a cat and one very long misunderstanding.',
  'Everybody in town knows the secret except the person who keeps it.',
  'A map, a thermos and a road that is not on the map.',
  'She has one summer to mend it. He has one summer to hide it again.',
  'Nothing happens, beautifully, until the last ten minutes.',
  'The lights go out on the whole street, and people start to talk.',
  'A small crime, a large hat and the slowest chase ever filmed.',
];
const GENRES = [
  'Comedy',
  'Drama',
  'Mystery',
  'Family',
  'Adventure',
  'Romance',
  'Thriller',
  'Documentary',
  'Fantasy',
  'Music',
];
const SCENES = [
  'Arrival',
  'The Letter',
  'Rain',
  'An Open Door',
  'What Otto Saw',
  'The Wrong Coat',
  'Sunday',
  'Departure',
];

/** The drama categories, each with places for the titles of its shows. */
const PLACES: readonly (readonly [WatchCategory, ...string[]])[] = [
  ['k-drama', 'Busan', 'Jeju', 'Incheon'],
  ['indian-drama', 'Kochi', 'Jaipur', 'Darjeeling'],
  ['pakistani-drama', 'Lahore', 'Hunza', 'Karachi'],
  ['c-drama', 'Suzhou', 'Harbin', 'Chengdu'],
  ['j-drama', 'Hakodate', 'Kobe', 'Onomichi'],
  ['thai-drama', 'Chiang Mai', 'Krabi', 'Ayutthaya'],
];
const MOODS = ['Rain over', 'One Summer in', 'The Tailor of', 'Letters from', 'Night Market,', 'Home to'];

/**
 * Wraps around at the end of the list, so any index from 0 up works. The empty string is only for
 * an empty list.
 */
const pick = (list: readonly string[], index: number): string => list[index % list.length] ?? '';

/**
 * Makes one to four seasons of four to eight episodes, with starts 52 weeks apart and the oldest
 * first. Index 5 gives two seasons: 4 episodes from 60 + 5 + 4 * 52 = 273 weeks ago, and 5
 * episodes from 221 weeks ago.
 */
const someSeasons = (index: number) =>
  Array.from({ length: 1 + (index % 4) }, (_, number) =>
    season(number + 1, aired(SCENES.slice(0, 4 + ((index + number) % 5)), 60 + index + (4 - number) * 52)),
  );

/** Some titles have the same name, as in any catalog. They differ in year, plot and poster. */
function extra(index: number, kind: WatchKind): Given {
  // The noun moves one step further after every 12 titles. Index 0 gives Quiet and Umbrella, index
  // 12 gives Quiet and Librarian. With the plain index, pairs would repeat after 60 titles.
  const [adjective, noun] = [
    pick(ADJECTIVES, index),
    pick(NOUNS, Math.floor(index / ADJECTIVES.length) + index),
  ];
  const isAnime = index % 9 === 4;
  // Years run from 2026 back to 1969.
  const year = 2026 - ((index * 7) % 58);
  // Months stay between 1 and 9 and days between 10 and 19, so the date is valid without padding.
  // The two genres always differ, because `index` and `index * 3 + 1` can't end in the same digit.
  // Every 17th title has no score.
  return {
    kind,
    title: kind === 'movie' ? `The ${adjective} ${noun}` : `${adjective} ${noun}s`,
    released: `${year}-0${1 + (index % 9)}-1${index % 10}`,
    genres: isAnime
      ? `Animation, ${pick(GENRES, index)}`
      : [pick(GENRES, index), pick(GENRES, index * 3 + 1)].join(', '),
    score: index % 17 === 0 ? 0 : 4.1 + ((index * 13) % 50) / 10,
    overview: pick(PLOTS, index),
    art: index % 19 === 5 ? null : undefined,
    category: isAnime ? 'anime' : 'all',
    parts: kind === 'tv' ? someSeasons(index) : [],
  };
}

const dramas = PLACES.flatMap(([category, ...places], country) =>
  places.flatMap((place, at) =>
    MOODS.map((mood, index): Given => {
      // Varies the shows within a category. Country 1, place 2 and mood 3 give 7 + 6 + 3 = 16,
      // which means the year 2024, a score of 8.6 and one season.
      const seed = country * 7 + at * 3 + index;
      return {
        kind: 'tv',
        title: `${mood} ${place}`,
        released: `${2026 - (seed % 14)}-03-1${index}`,
        genres: `Drama, ${pick(['Romance', 'Family', 'Mystery', 'Comedy'], seed)}`,
        score: 6 + ((seed * 11) % 30) / 10,
        overview: pick(PLOTS, seed),
        category,
        parts: someSeasons(seed),
      };
    }),
  ),
);

/** Enough titles to fill several pages. */
export const MORE_TITLES: readonly Given[] = [
  ...Array.from({ length: 230 }, (_, index) => extra(index, 'movie')),
  ...Array.from({ length: 120 }, (_, index) => extra(index + 5, 'tv')),
  ...dramas,
];
