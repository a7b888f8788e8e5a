import { randomUUID } from 'node:crypto';
import type { WatchCollection, WatchEntry } from '#contract/library/watch.ts';
import type { WatchActivity } from '#contract/people/activity.ts';
import { Refusal } from '../../checks.ts';
import type { Database } from '../../database.ts';
import type { Account } from '../../people/accounts.ts';
import { hasAudience } from '../../people/activity.ts';
import type { StoredWatchCollection, StoredWatchLibrary } from '../stored.ts';
import { findTitle } from './catalog.ts';
import { pictureAddress } from './pictures.ts';

export const newCollection = (name: string, description = ''): StoredWatchCollection => ({
  id: randomUUID(),
  name,
  description,
  shareToken: null,
  entries: [],
});

export function libraryOf({ watchLibraries }: Database, userId: string): StoredWatchLibrary {
  const known = watchLibraries.get(userId);
  if (known) return known;
  const library = { collections: [], history: newCollection('Watched'), bookmarks: new Map() };
  watchLibraries.set(userId, library);
  return library;
}

export function collectionFor(database: Database, user: Account, id: string): StoredWatchCollection {
  const collection = libraryOf(database, user.id).collections.find(one => one.id === id);
  if (!collection) throw new Refusal(404, 'That collection was deleted.');
  return collection;
}

export const newEntry = (given: Pick<WatchEntry, 'kind' | 'title'> & Partial<WatchEntry>): WatchEntry => ({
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
  poster: pictureAddress(database, entry.poster),
});

export function toCollection(
  database: Database,
  { id, name, description, shareToken, entries }: StoredWatchCollection,
  history = false,
): WatchCollection {
  const shown = entries.map(entry => toEntry(database, entry));
  return { id, name, description, shared: shareToken !== null, shareToken, history, entries: shown };
}

/** All clients of the person load their library again, and those of people who saved the collection. */
export function tellChanged(database: Database, { id }: Account, shareToken: string | null = null) {
  const saved = [...database.watchLibraries].filter(([, { bookmarks }]) => bookmarks.has(shareToken ?? ''));
  database.hub.tellPeople([id, ...saved.map(([userId]) => userId)], 'WatchChanged');
}

/** A title that was typed in is known by its name. */
const isSameTitle = (one: Pick<WatchEntry, 'kind' | 'tmdbId' | 'title'>, other: typeof one) =>
  one.kind === other.kind &&
  one.tmdbId === other.tmdbId &&
  (one.tmdbId !== null || one.title === other.title);

/** Puts a title into the history, once. */
export function remember({ history }: StoredWatchLibrary, entry: WatchEntry) {
  const index = history.entries.findIndex(one => isSameTitle(one, entry));
  const known = history.entries[index];
  const updated = { ...entry, id: known?.id ?? randomUUID(), status: 'finished' as const };
  if (known) history.entries[index] = updated;
  else history.entries.push(updated);
}

/** Older entries came without genres. Afterwards each has a list, if only an empty one. */
export function loadGenres(database: Database, { entries }: StoredWatchCollection) {
  for (const [index, entry] of entries.entries()) {
    if (entry.genres || entry.tmdbId === null) continue;
    const genres = findTitle(database, entry.kind, entry.tmdbId)?.genres ?? [];
    entries[index] = { ...entry, genres };
  }
}

type Episodes = WatchActivity['episodes'];

/** The episodes of one list that are not in the other. */
function without(episodes: Episodes | null | undefined, others: Episodes | null | undefined): Episodes {
  const key = ({ season, episode }: Episodes[number]) => `${season}:${episode}`;
  const known = new Set(others?.map(key));
  return episodes?.filter(one => !known.has(key(one))) ?? [];
}

/** Takes back what friends have heard of a title, however long ago: all of it, or what `keep` gives nothing for. */
export function withdrawNews(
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

/** Within this time a person's episodes of one show are one piece of news. */
const EVENING_MS = 6 * 3_600_000;

/**
 * Friends hear of what was watched, the whole title or the episodes of the evening, and no more of what was taken back. What
 * is marked while it is shared with nobody never becomes news.
 */
export function noteWatched(
  database: Database,
  user: Account,
  { before, after }: { readonly before?: WatchEntry; readonly after: WatchEntry },
) {
  const added = without(after.watchedEpisodes, before?.watchedEpisodes);
  const removed = without(before?.watchedEpisodes, after.watchedEpisodes);
  const [wasFinished, isFinished] = [before, after].map(entry => entry?.status === 'finished');
  // New episodes alone do not take a show out of those that were watched.
  const isUndone = wasFinished && !isFinished && added.length === 0;
  withdrawNews(database, user.id, {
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
  const told = earlier?.episodes ?? [];
  const news = {
    ...{ id: randomUUID(), userId: user.id, title, kind, tmdbId, poster },
    episodes: [...told, ...without(added, told)],
    at: new Date(now).toISOString(),
  };
  database.watched = [news, ...database.watched.filter(one => one !== earlier)];
}
