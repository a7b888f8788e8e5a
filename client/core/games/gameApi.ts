import { gameEndpoints } from '#contract/library/games.ts';
import { makeApi } from '../requests/makeApi.ts';

/** Requests for information about games. */
export const gameApi = makeApi(gameEndpoints);
