import { adminEndpoints } from '#contract/installation/admin.ts';
import { makeApi } from '#core/requests/makeApi.ts';

/**
 * Requests of the admin console, which only the installation's owner can use. The tabs send them with `run` or
 * `peek` of the admin session.
 */
export const adminApi = makeApi(adminEndpoints);

/** Debounce time of the search fields. */
export const SEARCH_PAUSE_MS = 250;
