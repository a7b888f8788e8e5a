import { endpoints } from './endpoints.ts';
import { adminEndpoints } from './installation/admin.ts';
import { denEndpoints, denUploadEndpoints } from './places/dens.ts';
import { roomEndpoints } from './places/rooms.ts';
import { gameEndpoints } from './shelves/games.ts';
import { watchEndpoints } from './shelves/watch.ts';
import { uploadEndpoints } from './talk/media.ts';

/**
 * What the server answers. The client never imports this table: it starts with `endpoints`, and each late
 * screen brings its own.
 */
export const allEndpoints = {
  ...endpoints,
  ...uploadEndpoints,
  ...denEndpoints,
  ...denUploadEndpoints,
  ...roomEndpoints,
  ...watchEndpoints,
  ...gameEndpoints,
  ...adminEndpoints,
};
