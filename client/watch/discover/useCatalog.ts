/*
 * Loads catalogue pages, genres and the catalogue status through useLoaded, each under a key made
 * from what its request depends on.
 */
import type { WatchKind } from '#contract/library/watch.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { watchErrorText as getErrorText, watchApi } from '../watchApi.ts';
import type { BrowseChoices } from './browseChoices.ts';

/** Debounce time after the last typed character. */
const SEARCH_PAUSE_MS = 350;

export function useBrowse(choices: BrowseChoices) {
  const { kind, category, text, genre, sort, page } = choices;
  const query = text.trim();
  // The key holds the same six values that load sends, so a new parameter belongs in both. Since
  // the query is trimmed, 'fox' and 'fox ' share a key. Changes without a search text get no
  // pause.
  return useLoaded(JSON.stringify([kind, category, query, genre, sort, page]), {
    load: () => watchApi.browse(kind, query, genre, sort, page, category),
    getErrorText,
    pauseMs: query ? SEARCH_PAUSE_MS : 0,
  });
}

export const useGenres = (kind: WatchKind) =>
  useLoaded(kind, { load: () => watchApi.genres(kind), getErrorText });

export const useCatalogStatus = () => useLoaded('status', { load: watchApi.configured, getErrorText });
