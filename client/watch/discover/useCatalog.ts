import type { WatchKind } from '#contract/library/watch.ts';
import { useLoaded } from '#core/asking/useLoaded.ts';
import { watchErrorText as explain, watchApi } from '../watchApi.ts';
import type { BrowseChoices } from './browseChoices.ts';

/** After the last key that was typed. */
const SEARCH_PAUSE_MS = 350;

/** The titles that were asked for. */
export function useBrowse(choices: BrowseChoices) {
  const { kind, category, text, genre, sort, page } = choices;
  const query = text.trim();
  return useLoaded(JSON.stringify([kind, category, query, genre, sort, page]), {
    load: () => watchApi.browse(kind, query, genre, sort, page, category),
    explain,
    pauseMs: query ? SEARCH_PAUSE_MS : 0,
  });
}

export const useGenres = (kind: WatchKind) => useLoaded(kind, { load: () => watchApi.genres(kind), explain });

/** Whether the server has a catalogue at all. */
export const useCatalogStatus = () => useLoaded('status', { load: watchApi.configured, explain });
