import { type WatchEntry, watchEndpoints } from '#contract/library/watch.ts';
import type { Opaque } from '#contract/opaque.ts';
import { errorText } from '#core/errorText.ts';
import { makeApi } from '#core/requests/makeApi.ts';
import { raise } from '#core/windowEvents.ts';

const calls = makeApi(watchEndpoints, () => raise('watch-library-changed'));

/** The watch library on the server. Every change that succeeds has the open watch screens load again. */
export const watchApi = {
  ...calls,
  /** Genres are typed by hand, so some are blank. */
  progress(collectionId: Opaque, entry: WatchEntry) {
    const genres = entry.genres?.map(genre => genre.trim()).filter(genre => genre !== '');
    return calls.progress(collectionId, { ...entry, genres });
  },
};

/** For a failure without words of its own. */
export const WATCH_FAILED = 'Watch could not complete that request. Please try again.';

/** Why a watch screen could not do what was asked. */
export const watchErrorText = (error: unknown): string => errorText(error, WATCH_FAILED);
