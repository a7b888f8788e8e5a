import { adminEndpoints } from '#contract/installation/admin.ts';
import { makeApi } from '#core/requests/makeApi.ts';

/** Requests of the admin console, which only the installation's owner can use. Its tabs send them with `run` or `peek`. */
export const adminApi = makeApi(adminEndpoints);

/** Delay before a search starts, while the user may still be typing. */
export const SEARCH_PAUSE_MS = 250;
