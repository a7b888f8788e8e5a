import { endpoints } from './endpoints.ts';
import { adminEndpoints } from './installation/admin.ts';
import { gameEndpoints } from './library/games.ts';
import { watchEndpoints } from './library/watch.ts';
import { denEndpoints } from './places/dens.ts';
import { roomEndpoints } from './places/rooms.ts';

/**
 * All endpoints of the server. Clients never import this table: they start with `endpoints`, and screens that
 * load later bring their own.
 */
export const allEndpoints = {
  ...endpoints,
  ...denEndpoints,
  ...roomEndpoints,
  ...watchEndpoints,
  ...gameEndpoints,
  ...adminEndpoints,
};
