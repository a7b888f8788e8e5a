import { adminEndpoints } from '#contract/installation/admin.ts';
import { makeApi } from '#core/requests/makeApi.ts';

/**
 * Requests that only the installation's owner can make. All except `adminStatus` and `adminUnlock`
 * go through `run` or `peek`.
 */
export const adminApi = makeApi(adminEndpoints);

/** Delay before a search starts, while the user may still be typing. */
export const SEARCH_PAUSE_MS = 250;
