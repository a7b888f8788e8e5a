import { sessionEndpoints } from './people/session.ts';
import { serverEndpoints } from './places/servers.ts';
import { directEndpoints } from './talk/direct.ts';
import { messageEndpoints } from './talk/messages.ts';

/** Every REST endpoint of the server. The client's `api` has a method for each; the local server mounts them. */
export const endpoints = {
  ...sessionEndpoints,
  ...serverEndpoints,
  ...messageEndpoints,
  ...directEndpoints,
};
