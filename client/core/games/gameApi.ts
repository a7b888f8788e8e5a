import { gameEndpoints } from '#contract/library/games.ts';
import { makeApi } from '../requests/makeApi.ts';

/** What the server finds out about games. */
export const gameApi = makeApi(gameEndpoints);
