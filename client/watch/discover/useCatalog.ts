import type { WatchCatalogPage, WatchGenre, WatchKind } from '#contract/library/watch.ts';
import { useAnswer } from '../useAnswer.ts';
import { watchApi } from '../watchApi.ts';
import type { BrowseChoices } from './browseChoices.ts';

/** After the last key that was typed. */
const SEARCH_PAUSE_MS = 350;

/** The titles that were asked for. `attempt` asks once more. */
export function useBrowse(choices: BrowseChoices, attempt: number) {
  const { kind, category, text, genre, sort, page } = choices;
  const query = text.trim();
  return useAnswer<WatchCatalogPage>(
    JSON.stringify([kind, category, query, genre, sort, page, attempt]),
    () => watchApi.browse(kind, query, genre, sort, page, category),
    query ? SEARCH_PAUSE_MS : 0,
  );
}

export const useGenres = (kind: WatchKind, attempt: number) =>
  useAnswer<readonly WatchGenre[]>(`${kind} ${attempt}`, () => watchApi.genres(kind));

/** Whether the server has a catalogue at all. */
export const useCatalogStatus = (attempt: number) =>
  useAnswer<{ readonly configured: boolean }>(`${attempt}`, watchApi.configured);
