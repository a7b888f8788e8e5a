/*
 * Lets people manage their watch collections and their history of watched titles. Handlers look up
 * the person's library, change the stored objects in place, then call `sendChanged` so that
 * clients reload. Lookups and body checks come before the first change, so a refused request
 * leaves collections and history as they were. Where the history or the finished state is
 * involved, the activity that friends see is updated as well.
 */
import { randomUUID } from 'node:crypto';
import type { TrackedEpisode, WatchEntry, watchEndpoints } from '#contract/library/watch.ts';
import type { Opaque } from '#contract/opaque.ts';
import {
  type Check,
  either,
  filled,
  flag,
  list,
  number,
  oneOf,
  optional,
  orNull,
  record,
  text,
  whole,
} from '#rules/checks.ts';
import { Refusal } from '../../checks.ts';
import type { Handlers } from '../../web/handlers.ts';
import type { StoredWatchCollection } from '../stored.ts';
import { catalogFields, getCatalogTitle, KINDS } from './catalog.ts';
import {
  addToHistory,
  createCollection,
  createEntry,
  getCollectionFor,
  getLibrary,
  loadGenres,
  removeWatchActivity,
  sendChanged,
  toCollection,
  updateWatchActivity,
} from './library.ts';

const MAX_EPISODES = 20_000;
const STATUSES = ['planned', 'watching', 'finished', 'paused', 'dropped'] as const;

const collectionCheck = record<{ name: string; description: string; shared: boolean }>({
  name: filled(80, 'Give the collection a name.'),
  description: text(300),
  shared: flag,
});

/**
 * Ten genres of 50 characters pass. An eleventh genre, or one of 51 characters, refuses the whole
 * list.
 */
const genresCheck: Check<readonly string[]> = (value, name) => {
  const genres = list(text(), 1000)(value, name);
  if (genres.length > 10 || genres.some(genre => genre.length > 50)) {
    throw new Refusal(400, 'A title can have up to 10 genres of 50 characters each.');
  }
  return genres;
};

/**
 * Describes a complete entry, although `progress` uses only seven of its fields. The others must
 * still have the right form, but their values are ignored.
 */
const entryCheck = record<WatchEntry>({
  id: either<Opaque, Opaque>(text(), number),
  kind: oneOf(...KINDS),
  tmdbId: orNull(number),
  title: text(),
  year: orNull(text()),
  poster: orNull(text(2000)),
  status: oneOf(...STATUSES),
  season: whole(0, 1000),
  episode: whole(0, 10_000),
  watchedEpisodes: orNull(
    list(record<TrackedEpisode>({ season: whole(0, 1000), episode: whole(0, 10_000) }), MAX_EPISODES),
  ),
  genres: orNull(genresCheck),
  rating: orNull(whole(1, 10)),
  notes: text(1000),
  updatedAt: text(),
});

/**
 * Throws if the id is unknown, so callers never get the index -1. The index is only valid until
 * the list changes, so use it right away.
 */
function findEntry({ entries }: StoredWatchCollection, id: string): { entry: WatchEntry; index: number } {
  const index = entries.findIndex(entry => entry.id === id);
  const entry = entries[index];
  if (!entry) throw new Refusal(404, 'That title was removed.');
  return { entry, index };
}

export const collectionHandlers = {
  lists: ({ database, user }) =>
    getLibrary(database, user.id).collections.map(({ id, name, description, shareToken, entries }) => ({
      id,
      name,
      description,
      shared: shareToken !== null,
      count: entries.length,
    })),

  // The history comes last and is marked by the `true`, since it is stored apart from the
  // collections.
  library({ database, user }) {
    const { collections, history } = getLibrary(database, user.id);
    return [...collections.map(one => toCollection(database, one)), toCollection(database, history, true)];
  },

  list: ({ database, user, path }) =>
    toCollection(database, getCollectionFor(database, user, path.collectionId)),

  create({ database, user, body }) {
    const { name, description } = body(collectionCheck);
    const collection = createCollection(name, description);
    getLibrary(database, user.id).collections.push(collection);
    sendChanged(database, user);
    return toCollection(database, collection);
  },

  /** A link that was withdrawn never works again. If the collection is shared again, it gets a new token. */
  update({ database, user, path, body }) {
    const collection = getCollectionFor(database, user, path.collectionId);
    const { shared, ...texts } = body(collectionCheck);
    // The old token is read before it is overwritten, because people's bookmarks are stored under
    // it. When sharing ends, `sendChanged` can still reach them. While sharing stays on, the token
    // is kept, so the link goes on working.
    const { shareToken } = collection;
    Object.assign(collection, texts, { shareToken: shared ? (shareToken ?? randomUUID()) : null });
    sendChanged(database, user, shareToken);
    return toCollection(database, collection);
  },

  remove({ database, user, path }) {
    const { collections } = getLibrary(database, user.id);
    // This throws for an unknown id. Otherwise it returns an object from this same `collections`
    // array, so `indexOf` finds it. An index of -1 would make `splice` remove the last collection.
    const collection = getCollectionFor(database, user, path.collectionId);
    collections.splice(collections.indexOf(collection), 1);
    sendChanged(database, user, collection.shareToken);
  },

  /** Titles from the catalog keep the catalog's name, and are only added once. */
  add({ database, user, path, body }) {
    const collection = getCollectionFor(database, user, path.collectionId);
    const { kind, tmdbId, title, genres } = body(
      record({
        kind: oneOf(...KINDS),
        tmdbId: orNull(number),
        title: filled(200, 'Enter a title.'),
        genres: optional(genresCheck),
      }),
    );
    // Only matters for catalog titles. Titles that were typed in have a null `tmdbId` and take the
    // first branch below, so the same name can be added twice.
    const isThere = collection.entries.some(entry => entry.kind === kind && entry.tmdbId === tmdbId);
    if (tmdbId === null) collection.entries.push(createEntry({ kind, title, genres: genres ?? [] }));
    else if (!isThere)
      collection.entries.push(createEntry(catalogFields(getCatalogTitle(database, kind, tmdbId))));
    sendChanged(database, user, collection.shareToken);
    return toCollection(database, collection);
  },

  progress({ database, user, path, body }) {
    const collection = getCollectionFor(database, user, path.collectionId);
    const { entry, index } = findEntry(collection, path.entryId);
    const { status, season, episode, watchedEpisodes, genres, rating, notes } = body(entryCheck);
    // A new object, so that `entry` keeps the old state for the comparison below. Changing `entry`
    // itself would make both states equal, and no news would be found. Genres can only be edited
    // on titles that were typed in; catalog titles keep theirs.
    const updated: WatchEntry = {
      ...entry,
      ...{ status, season, episode, watchedEpisodes, rating, notes },
      genres: entry.tmdbId === null ? (genres ?? []) : entry.genres,
      updatedAt: new Date().toISOString(),
    };
    collection.entries[index] = updated;
    // Runs on each save of a finished title, so a later rating or note also reaches the history.
    // Changing the status to something else leaves the history entry in place.
    if (status === 'finished') addToHistory(getLibrary(database, user.id), updated);
    // Needs both states to find the difference: if episode 1 was watched before and 1 and 2 are
    // now, only episode 2 is news.
    updateWatchActivity(database, user, { before: entry, after: updated });
    sendChanged(database, user, collection.shareToken);
    return toCollection(database, collection);
  },

  refreshGenres({ database, user, path }) {
    const collection = getCollectionFor(database, user, path.collectionId);
    loadGenres(database, collection);
    sendChanged(database, user, collection.shareToken);
    return toCollection(database, collection);
  },

  removeEntry({ database, user, path }) {
    const collection = getCollectionFor(database, user, path.collectionId);
    // `findEntry` runs before `splice`, so an unknown id removes nothing. The history and the
    // activity aren't touched.
    collection.entries.splice(findEntry(collection, path.entryId).index, 1);
    sendChanged(database, user, collection.shareToken);
  },

  watched({ database, user, path }) {
    const library = getLibrary(database, user.id);
    const title = getCatalogTitle(database, path.kind, path.id);
    const existing = library.history.entries.find(
      ({ kind, tmdbId }) => kind === path.kind && tmdbId === title.id,
    );
    // Marking a title again changes nothing. Going on would let `addToHistory` replace the stored
    // rating and notes with the empty defaults of `createEntry`.
    if (existing) return;
    const entry = createEntry({ ...catalogFields(title), status: 'finished' });
    addToHistory(library, entry);
    // Without `before`, the title counts as not finished until now, so finishing it is news.
    // `addToHistory` stored a copy under another id, so don't use `entry.id` to find the history
    // entry.
    updateWatchActivity(database, user, { after: entry });
    sendChanged(database, user);
  },

  removeWatched({ database, user, path }) {
    const { history } = getLibrary(database, user.id);
    const { entry, index } = findEntry(history, path.entryId);
    history.entries.splice(index, 1);
    // Without `keep`, all of this person's activity about the title goes, including watched
    // episodes.
    removeWatchActivity(database, user.id, { about: entry });
    sendChanged(database, user);
  },

  // The history isn't among the collections that `getCollectionFor` searches, so `refreshGenres`
  // can't reach it.
  refreshHistoryGenres({ database, user }) {
    loadGenres(database, getLibrary(database, user.id).history);
    sendChanged(database, user);
  },
} satisfies Partial<Handlers<typeof watchEndpoints>>;
