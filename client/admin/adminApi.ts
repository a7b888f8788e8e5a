import { adminEndpoints } from '#contract/installation/admin.ts';
import { makeApi } from '#core/requests/makeApi.ts';

/** What only the installation's owner asks. Everything but `adminStatus` and `adminUnlock` goes through `run` or `peek`. */
export const adminApi = makeApi(adminEndpoints);

/** So long a search waits for the next letter. */
export const SEARCH_PAUSE_MS = 250;
