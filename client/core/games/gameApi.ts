/*
 * Builds the client for game requests from the shared contract's endpoints.
 */
import { gameEndpoints } from '#contract/library/games.ts';
import { makeApi } from '../requests/makeApi.ts';

export const gameApi = makeApi(gameEndpoints);
