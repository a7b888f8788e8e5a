/*
 * Fills an empty demo library with a catalog, collections, viewing history, news about friends and
 * bookmarks. The catalog titles are built first, because collection entries and news copy their
 * kind, id and poster from them by name. Times are counted back from now, so the data looks recent
 * on each start. The accounts named here have to exist before this runs, since their ids are read
 * straight from the lookup.
 */
import { randomUUID } from 'node:crypto';
import type { WatchEntry } from '#contract/library/watch.ts';
import type { Database } from '../../database.ts';
import type { CatalogTitle, StoredWatchCollection } from '../../library/stored.ts';
import { catalogFields, watchKey } from '../../library/watch/catalog.ts';
import { addToHistory, createCollection, createEntry, getLibrary } from '../../library/watch/library.ts';
import { getAccountByName } from '../../people/directory.ts';
import { toCatalogTitle } from './catalogTitle.ts';
import { DEMO_TITLES } from './demoTitles.ts';
import { MORE_TITLES } from './moreTitles.ts';

/**
 * Only the title is required, because it is the key for finding the catalog title. Any other field
 * replaces what the catalog says.
 */
type Kept = Partial<WatchEntry> & { readonly title: string };

type Collection = {
  readonly owner: string;
  readonly name: string;
  readonly description?: string;
  /** Set if the collection is shared. */
  readonly shareToken?: string;
  readonly entries: readonly Kept[];
};

const HARBOUR = '7b1c2f0e-5a3d-4c86-9e52-0f4d1a6b8c21';
/**
 * Used twice: as the share token of the collection `Films with boats`, and as the key and token of
 * the bookmark that points to it. Both must stay the same.
 */
const BOATS = 'c4a9d6b2-18e7-4f35-a0c9-63b7e2d5f810';

/**
 * Marks everything up to the current episode as watched: 4 gives episodes 1 to 4 of season 1.
 */
const firstEpisodes = (count: number) =>
  Array.from({ length: count }, (_, index) => ({ season: 1, episode: index + 1 }));

/** Newest first. Titles that aren't in the catalog were typed in. */
const COLLECTIONS: readonly Collection[] = [
  {
    owner: 'sam',
    name: 'Saturday, sofa, soup',
    description: 'What we watch at Maya’s den, and who asked for it.',
    shareToken: '2f6e8a14-93bd-4d07-b5a1-7c0e4f92d3a6',
    entries: [
      {
        title: 'Small Hours',
        status: 'watching',
        season: 1,
        episode: 4,
        watchedEpisodes: firstEpisodes(4),
        rating: 9,
        notes: 'Kofi cries in episode four. Do not look at him.',
      },
      { title: 'Moth Hotel: The Series', status: 'watching', season: 1, episode: 2 },
      { title: 'Bread, a Biography', status: 'finished', rating: 10 },
      { title: 'The Keeper’s Lamp' },
      { title: 'Nine Letters to a Ferry' },
      { title: 'The Fox at Ten Past Two', status: 'finished', rating: 8 },
      { title: 'The Second Anchor', status: 'paused', rating: 6 },
      { title: 'Half the Night', status: 'finished', rating: 7 },
      { title: 'Last Bus to Lemon Street' },
      // Added before the catalog had genres.
      { title: 'The Lighthouse Keeper’s Cat', status: 'finished', rating: 8, genres: null },
      { title: 'Winter Gardeners', status: 'finished', rating: 9 },
      { title: 'Soup Season', status: 'dropped', rating: 4 },
    ],
  },
  {
    owner: 'sam',
    name: 'Rainy day cartoons',
    entries: [
      { title: 'Paper Planets', status: 'watching' },
      { title: 'All the Cartoons', status: 'finished', season: 3, episode: 12, rating: 7 },
      { title: 'The Fox at Ten Past Two', status: 'finished' },
      { title: 'The Lighthouse Keeper’s Cat' },
      { title: 'Grandma’s holiday tapes', kind: 'movie', status: 'finished' },
    ],
  },
  {
    owner: 'sam',
    name: 'For the train',
    description: 'Short ones. Nothing with an anchor.',
    entries: [],
  },
  {
    owner: 'noor',
    name: 'Harbour nights',
    description: 'For when the window is open and the ferry is late.',
    shareToken: HARBOUR,
    entries: [
      { title: 'Nine Letters to a Ferry', status: 'finished', rating: 10, notes: 'Not for sharing.' },
      { title: 'Moth Hotel: The Series', status: 'watching', season: 1, episode: 5, rating: 8 },
      { title: 'The Keeper’s Lamp', status: 'finished', rating: 9 },
      { title: 'The Second Anchor', status: 'paused' },
      { title: 'The Lighthouse Keeper’s Cat', status: 'finished', rating: 8 },
      { title: 'Last Bus to Lemon Street' },
      { title: 'Half the Night', status: 'finished', rating: 7 },
      { title: 'Soup Season', status: 'watching', season: 1, episode: 3 },
    ],
  },
  {
    owner: 'theo',
    name: 'Films with boats',
    shareToken: BOATS,
    entries: [
      { title: 'The Second Anchor', status: 'finished', rating: 10 },
      { title: 'Nine Letters to a Ferry' },
    ],
  },
];

/** Titles that friends have watched lately, newest first. */
const RECENT_TITLES = [
  { who: 'ines', title: 'Small Hours', hoursAgo: 30 },
  { who: 'theo', title: 'The Lighthouse Keeper’s Cat', hoursAgo: 52 },
  { who: 'noor', title: 'Half the Night', hoursAgo: 96 },
];

const HOUR_MS = 3_600_000;
const hoursBefore = (hours: number) => new Date(Date.now() - hours * HOUR_MS).toISOString();

/**
 * Builds an entry from a catalog title and the fields that were kept with it.
 */
function toEntry(titles: ReadonlyMap<string, CatalogTitle>, kept: Kept, hoursAgo: number): WatchEntry {
  const title = titles.get(kept.title);
  // Later spreads win. `tv` is just the fallback for a title that isn't in the catalog, which then
  // adds nothing here. An entry's own fields come last, so a typed-in title can be a movie, and
  // `genres: null` can hide the genres from the catalog.
  return createEntry({
    kind: 'tv',
    ...(title && catalogFields(title)),
    updatedAt: hoursBefore(hoursAgo),
    ...kept,
  });
}

export function fillWatchLibrary(database: Database) {
  const counts = { movie: 0, tv: 0 };
  // Movies and shows have separate counters, each starting at 0. The first movie and the first
  // show therefore both get id 1 and popularity 10,000.
  const titles = [...DEMO_TITLES, ...MORE_TITLES].map(given => toCatalogTitle(given, counts[given.kind]++));
  // The key includes the kind, because a movie and a show can have the same id.
  database.watchCatalog = new Map(titles.map(title => [watchKey(title.kind, title.id), title]));

  // A later entry in a map replaces an earlier one with the same key. Reversing the list lets the
  // first title with a name win, so a handwritten title comes before a generated one.
  const byName = new Map(titles.toReversed().map(title => [title.title, title]));
  for (const [place, { owner, name, description, shareToken = null, entries }] of COLLECTIONS.entries()) {
    const library = getLibrary(database, getAccountByName(database, owner).id);
    const collection: StoredWatchCollection = { ...createCollection(name, description), shareToken };
    library.collections.push(collection);
    for (const [index, kept] of entries.entries()) {
      // Keeps entries newest first. In the first collection they are 5, 14, 23 and more hours old,
      // and the second collection starts at 12 hours.
      const entry = toEntry(byName, kept, 5 + place * 7 + index * 9);
      collection.entries.push(entry);
      // Finished titles also belong in the owner's history, so both places get the same entry.
      if (entry.status === 'finished') addToHistory(library, entry);
    }
  }
  for (const { who, title, hoursAgo } of RECENT_TITLES) {
    // Makes a temporary entry just to read the catalog fields in the form that news needs. It
    // isn't added to a collection.
    const { kind, tmdbId, poster } = toEntry(byName, { title }, hoursAgo);
    const userId = getAccountByName(database, who).id;
    const at = hoursBefore(hoursAgo);
    const news = { id: randomUUID(), userId, title, kind, tmdbId, poster, episodes: [], at };
    // Appended in list order, so these items stay newest first among themselves.
    database.watched = [...database.watched, news];
  }
  const { bookmarks } = getLibrary(database, getAccountByName(database, 'sam').id);
  // Starting values that both bookmarks share.
  const saved = { count: 0, available: true };
  bookmarks.set(BOATS, { ...saved, token: BOATS, name: 'Films with boats', ownerName: 'Theo' });
  // Priya no longer shares this collection.
  const gone = '5d0b7e93-4c21-4a6f-8f1e-b2a98c3d7046';
  // No collection above has this token, so the bookmark leads to nothing that can be opened.
  bookmarks.set(gone, { ...saved, token: gone, name: 'Trains, mostly', ownerName: 'Priya' });
}
