import { endpoints } from './endpoints.ts';
import { adminEndpoints } from './installation/admin.ts';
import { gameEndpoints } from './library/games.ts';
import { watchEndpoints } from './library/watch.ts';
import { denEndpoints } from './places/dens.ts';
import { roomEndpoints } from './places/rooms.ts';

/**
 * What the server answers. The client never imports this table: it starts with `endpoints`, and each late
 * screen brings its own.
 */
export const allEndpoints = {
  ...endpoints,
  ...denEndpoints,
  ...roomEndpoints,
  ...watchEndpoints,
  ...gameEndpoints,
  ...adminEndpoints,
};
