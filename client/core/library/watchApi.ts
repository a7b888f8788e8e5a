import { watchEndpoints } from '../../../contract/shelves/watch.ts';
import { makeApi } from '../requests/makeApi.ts';
import { WATCH_LIBRARY_CHANGED } from './watchTables.ts';

/** The watch library on the server. Every change that succeeds has the open watch screens load again. */
export const watchApi = makeApi(watchEndpoints, () => window.dispatchEvent(new Event(WATCH_LIBRARY_CHANGED)));

/** Why a watch screen could not do what was asked. */
export const watchErrorText = (error: unknown): string =>
  error instanceof Error ? error.message : 'Watch could not complete that request. Please try again.';
