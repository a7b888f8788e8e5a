/*
 * Holds the handwritten demo titles, in the short form that `toCatalogTitle` expands later.
 * Between them they cover the unusual cases a catalog can have: specials, unaired episodes, a
 * season without episodes, and a title with no date, score, overview or poster. Some dates are
 * fixed, while others are counted in weeks from the moment this module loads, so a show can stay
 * halfway through its season whenever the demo starts. Other demo data refers to these titles by
 * their exact names.
 */
import { WATCH_PICTURES } from '../../library/watch/pictures.ts';
import { aired, type Given, inWeeks, season } from './catalogTitle.ts';

/** Nine episodes have aired, and two will air in the next weeks. */
const HOURS: readonly (readonly [name: string, runtime: number, overview: string])[] = [
  [
    'The Kettle Goes On',
    52,
    'Nobody sleeps at number nine. Somebody puts the kettle on, and the night begins.',
  ],
  ['Last Bus', 49, 'The last bus has one passenger too many and one driver who knows every name.'],
  ['Somebody’s Laundry', 51, 'Three machines, four socks, and a note that was meant for somebody else.'],
  ['The Clock on Mill Street', 54, 'It has been midnight for eleven years. Tonight it moves.'],
  ['Roof Weather', 48, 'From up here you can see who else is awake.'],
  ['Bread at Two', 57, 'The baker has help, and the help has opinions.'],
  ['Harbor Lights', 50, ''],
  ['The Fox Knows', 46, 'The fox has seen all of it before.'],
  ['The Brother', 58, 'Nobody mentions him. Then he rings the bell.'],
  ['Four in the Morning', 0, ''],
  ['Daylight', 0, ''],
];

/**
 * These become episodes with a name and nothing else, so `season` fills in null dates and
 * runtimes. Repeated names do no harm, because episodes are told apart by their number.
 */
const HOURS_TO_COME = [
  'Leap Second',
  'The Other Kettle',
  'Snow on the Line',
  'A Window Opens',
  'Untitled',
  'Untitled',
  'Untitled',
  'Untitled',
];

/**
 * The first nine episodes of season 1 aired weekly from ten weeks ago to two weeks ago (index 8: 8
 * - 10 = -2). The extra 2 moves the last two into the future: index 9 gives 9 - 10 + 2 = 1 week
 * from now, and index 10 gives 2. Without it they would be dated last week and today. Stills stop
 * at the same place as the aired episodes, so both limits have to change together if the number of
 * aired episodes changes.
 */
const smallHours = [
  season(0, [{ name: 'Making Soup on a Film Set', airDate: inWeeks(-6), runtime: 23 }], 'Specials'),
  season(
    1,
    HOURS.map(([name, runtime, overview], index) => ({
      name,
      runtime,
      overview,
      airDate: inWeeks(index - 10 + (index > 8 ? 2 : 0)),
      still: index < 9 ? `${WATCH_PICTURES}hours-${index + 1}.webp` : null,
    })),
  ),
  season(
    2,
    HOURS_TO_COME.map(name => ({ name })),
  ),
];

/**
 * Passed to `aired` with 40, so the six episodes came out from 40 to 35 weeks ago. Their runtimes
 * follow from the index: 30, 37, 44, 31, 38 and 45 minutes.
 */
const MOTH = ['Check-in', 'The Lamp in Room Six', 'Wings', 'Do Not Disturb', 'The Night Porter', 'Check-out'];
/**
 * Passed to `aired` with 50, so the eight episodes came out from 50 to 43 weeks ago. The empty
 * second season still counts, which makes 2 seasons with 8 episodes.
 */
const SOUP = [
  'Tomato',
  'Leek',
  'Pumpkin',
  'The One with Barley',
  'Too Much Salt',
  'Leftovers',
  'Bisque',
  'Spoons',
];

/**
 * The order matters. Ids are counted separately for movies and shows, so inserting a title shifts
 * the ids of later titles of its kind, and earlier titles are more popular. Renaming a title also
 * breaks its link to the demo collections, which find it by name. Genres must be separated by a
 * comma and a space, because they are split on exactly that. The cartoon show numbers its episodes
 * across seasons: season 3, index 11 gives `Cartoon 36`, aired on 2000-09-23.
 */
export const DEMO_TITLES: readonly Given[] = [
  {
    kind: 'tv',
    title: 'Small Hours',
    released: inWeeks(-10),
    genres: 'Drama, Comedy, Mystery',
    score: 8.7,
    overview:
      'Two siblings in a harbour town cannot sleep, so they put the kettle on, pack a lantern and visit everybody else who can’t: the baker, the bus driver, the fox, the brother nobody mentions. One night, eleven hours, one hour at a time.',
    art: 'hours',
    trailer: 'qLr0Porch42',
    parts: smallHours,
  },
  {
    kind: 'movie',
    title: 'The Keeper’s Lamp',
    released: '2025-10-03',
    genres: 'Drama, Fantasy',
    score: 7.9,
    overview:
      'The light has been on for forty years. Tonight somebody has to turn it off, and he has lost the switch.',
    art: 'keeper',
    trailer: 'qLr0Porch42',
  },
  {
    kind: 'movie',
    title: 'The Lighthouse Keeper’s Cat',
    released: '2021-04-16',
    genres: 'Family, Adventure',
    score: 7.7,
    overview: 'He keeps the light. She keeps him. The ships have no idea.',
    art: 'cat',
  },
  {
    kind: 'movie',
    title: 'Paper Planets',
    released: '2023-07-21',
    genres: 'Animation, Comedy',
    score: 8.4,
    overview: 'A shoebox, a torch and eleven planets, one of which is a walnut.',
    art: 'planets',
    category: 'anime',
  },
  {
    kind: 'movie',
    title: 'Half the Night',
    released: '2025-02-07',
    genres: 'Drama',
    score: 7.2,
    overview: 'Two people hang lanterns over a lake. By morning they have run out of lanterns.',
    art: 'night',
  },
  {
    kind: 'movie',
    title: 'Last Bus to Lemon Street',
    released: '2024-05-17',
    genres: 'Comedy',
    score: 7.5,
    overview: 'The route was cancelled. Nobody has told the bus.',
    art: 'bus',
  },
  {
    kind: 'movie',
    title: 'Nine Letters to a Ferry',
    released: '1961-11-09',
    genres: 'Romance, Drama',
    score: 8.3,
    overview: 'She writes to the ferry because the ferry always comes back.',
    art: 'letters',
  },
  {
    kind: 'tv',
    title: 'Moth Hotel: The Series',
    released: '2025-09-12',
    genres: 'Mystery, Comedy',
    score: 8.1,
    overview: 'Every guest has checked in for the lamp. Keep the lights dim enough.',
    art: 'moth',
    parts: [season(1, aired(MOTH, 40))],
  },
  {
    kind: 'movie',
    title: 'The Fox at Ten Past Two',
    released: '2022-12-02',
    genres: 'Animation, Family',
    score: 8.1,
    overview: 'Forty minutes of snow, one fox, and no words at all.',
    art: 'fox',
  },
  {
    kind: 'tv',
    title: 'All the Cartoons',
    released: '1998-09-05',
    genres: 'Animation, Comedy',
    score: 7.1,
    overview: 'All of them.',
    art: 'cartoons',
    parts: [1, 2, 3].map(number =>
      season(
        number,
        Array.from({ length: 12 }, (_, index) => ({
          name: `Cartoon ${(number - 1) * 12 + index + 1}`,
          airDate: `${1997 + number}-09-${String(index * 2 + 1).padStart(2, '0')}`,
          runtime: 7,
        })),
      ),
    ),
  },
  {
    kind: 'movie',
    title: 'Bread, a Biography',
    released: '2023-03-03',
    genres: 'Documentary',
    score: 8.9,
    overview: 'From the first crumb to the last slice. Contains butter.',
    art: 'bread',
  },
  {
    kind: 'movie',
    title: 'Winter Gardeners',
    released: '2024-01-19',
    genres: 'Drama, Romance',
    score: 7.6,
    overview: 'They plant in the snow and argue about what will come up.',
    art: 'winter',
  },
  {
    kind: 'tv',
    title: 'Soup Season',
    released: '2026-01-09',
    genres: 'Comedy, Drama',
    score: 6.9,
    overview: 'Eight soups, eight evenings, one pot that nobody washes.',
    art: 'soup',
    // The second season was announced, but has no episodes yet.
    parts: [season(1, aired(SOUP, 50)), season(2, [])],
  },
  {
    kind: 'movie',
    title: 'The Second Anchor',
    released: '2024-08-23',
    genres: 'Adventure, Thriller',
    score: 6.8,
    overview: 'There is a second anchor.',
    art: 'anchor',
  },
  {
    kind: 'movie',
    title: 'The Lamp, Part Two',
    released: '',
    genres: 'Drama',
    score: 0,
    overview: '',
    art: null,
  },
];
