import { randomUUID } from 'node:crypto';
import type { WatchCollection, WatchEntry } from '#contract/library/watch.ts';
import type { WatchActivity } from '#contract/people/activity.ts';
import { Refusal } from '../../checks.ts';
import type { Database } from '../../database.ts';
import type { Account } from '../../people/accounts.ts';
import { hasAudience } from '../../people/activity.ts';
import type { StoredWatchCollection, StoredWatchLibrary } from '../stored.ts';
import { findTitle } from './catalog.ts';
import { getPictureAddress } from './pictures.ts';

export const createCollection = (name: string, description = ''): StoredWatchCollection => ({
  id: randomUUID(),
  name,
  description,
  shareToken: null,
  entries: [],
});

export function getLibrary({ watchLibraries }: Database, userId: string): StoredWatchLibrary {
  const existing = watchLibraries.get(userId);
  if (existing) return existing;
  const library = { collections: [], history: createCollection('Watched'), bookmarks: new Map() };
  watchLibraries.set(userId, library);
  return library;
}

export function getCollectionFor(database: Database, user: Account, id: string): StoredWatchCollection {
  const collection = getLibrary(database, user.id).collections.find(one => one.id === id);
  if (!collection) throw new Refusal(404, 'That collection was deleted.');
  return collection;
}

export const createEntry = (given: Pick<WatchEntry, 'kind' | 'title'> & Partial<WatchEntry>): WatchEntry => ({
  id: randomUUID(),
  tmdbId: null,
  year: null,
  poster: null,
  status: 'planned',
  season: 0,
  episode: 0,
  watchedEpisodes: null,
  genres: [],
  rating: null,
  notes: '',
  updatedAt: new Date().toISOString(),
  ...given,
});

export const toEntry = (database: Database, entry: WatchEntry): WatchEntry => ({
  ...entry,
  poster: getPictureAddress(database, entry.poster),
});

export function toCollection(
  database: Database,
  { id, name, description, shareToken, entries }: StoredWatchCollection,
  history = false,
): WatchCollection {
  const shown = entries.map(entry => toEntry(database, entry));
  return { id, name, description, shared: shareToken !== null, shareToken, history, entries: shown };
}

/** Makes clients reload the watch library: all clients of this person, and of everyone who saved the collection. */
export function sendChanged(database: Database, { id }: Account, shareToken: string | null = null) {
  const saved = [...database.watchLibraries].filter(([, { bookmarks }]) => bookmarks.has(shareToken ?? ''));
  database.hub.sendToPeople([id, ...saved.map(([userId]) => userId)], 'WatchChanged');
}

/** Titles that were typed in are compared by name. */
const isSameTitle = (one: Pick<WatchEntry, 'kind' | 'tmdbId' | 'title'>, other: typeof one) =>
  one.kind === other.kind &&
  one.tmdbId === other.tmdbId &&
  (one.tmdbId !== null || one.title === other.title);

/** Adds a title to the history, or updates it if it is already there. */
export function addToHistory({ history }: StoredWatchLibrary, entry: WatchEntry) {
  const index = history.entries.findIndex(one => isSameTitle(one, entry));
  const existing = history.entries[index];
  const updated = { ...entry, id: existing?.id ?? randomUUID(), status: 'finished' as const };
  if (existing) history.entries[index] = updated;
  else history.entries.push(updated);
}

/**
 * Adds genres to older entries that were saved without them. Afterwards, every entry from the catalog has a list of
 * genres, even if it is empty.
 */
export function loadGenres(database: Database, { entries }: StoredWatchCollection) {
  for (const [index, entry] of entries.entries()) {
    if (entry.genres || entry.tmdbId === null) continue;
    const genres = findTitle(database, entry.kind, entry.tmdbId)?.genres ?? [];
    entries[index] = { ...entry, genres };
  }
}

type Episodes = WatchActivity['episodes'];

function without(episodes: Episodes | null | undefined, others: Episodes | null | undefined): Episodes {
  const key = ({ season, episode }: Episodes[number]) => `${season}:${episode}`;
  const otherKeys = new Set(others?.map(key));
  return episodes?.filter(one => !otherKeys.has(key(one))) ?? [];
}

/**
 * Removes all activity about a title, however old, from what friends see. `keep` can return the part of
 * an item that should stay.
 */
export function removeWatchActivity(
  database: Database,
  userId: string,
  {
    about,
    keep = () => undefined,
  }: { about: WatchEntry; keep?(news: WatchActivity): WatchActivity | undefined },
) {
  database.watched = database.watched.flatMap(news =>
    news.userId === userId && isSameTitle(news, about) ? (keep(news) ?? []) : news,
  );
}

/** Episodes of one show that a person watches within this time are combined into one activity item. */
const EVENING_MS = 6 * 3_600_000;

/**
 * Updates the activity that friends see about a title: that the person has finished it, and the episodes they watched in
 * one evening. Unmarking removes the item again. Adds nothing while the person shares their activity with no one.
 */
export function updateWatchActivity(
  database: Database,
  user: Account,
  { before, after }: { readonly before?: WatchEntry; readonly after: WatchEntry },
) {
  const added = without(after.watchedEpisodes, before?.watchedEpisodes);
  const removed = without(before?.watchedEpisodes, after.watchedEpisodes);
  const [wasFinished, isFinished] = [before, after].map(entry => entry?.status === 'finished');
  // If someone watches more episodes of a finished show, the item about finishing it stays.
  const isUndone = wasFinished && !isFinished && added.length === 0;
  removeWatchActivity(database, user.id, {
    about: after,
    keep(news) {
      if (news.episodes.length === 0) return isUndone ? undefined : news;
      const episodes = without(news.episodes, removed);
      return episodes.length > 0 ? { ...news, episodes } : undefined;
    },
  });
  const isNews = (isFinished && !wasFinished) || added.length > 0;
  if (!isNews || !hasAudience(user)) return;
  const now = Date.now();
  const since = new Date(now - EVENING_MS).toISOString();
  const earlier = database.watched.find(
    one => one.userId === user.id && one.at > since && isSameTitle(one, after),
  );
  const { title, kind, tmdbId, poster } = after;
  const watched = earlier?.episodes ?? [];
  const news = {
    ...{ id: randomUUID(), userId: user.id, title, kind, tmdbId, poster },
    episodes: [...watched, ...without(added, watched)],
    at: new Date(now).toISOString(),
  };
  database.watched = [news, ...database.watched.filter(one => one !== earlier)];
}
