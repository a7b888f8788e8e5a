import type { gameEndpoints } from '#contract/library/games.ts';
import type { Handlers } from '../web/handlers.ts';

export const gameHandlers = {
  gameArt: ({ database, query }) =>
    database.games.get((query.name ?? '').toLowerCase()) ?? { appId: null, image: null },
} satisfies Handlers<typeof gameEndpoints>;
