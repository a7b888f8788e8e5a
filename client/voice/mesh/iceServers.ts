import { singleFlight, withTimeout } from '#core/async.ts';
import { api } from '#core/requests/api.ts';
import { getMsSince } from '#core/time/getMsSince.ts';

/**
 * STUN servers, which help two clients connect. Used until the server has sent its own list. All meshes on
 * the page share that list.
 */

const STUN_FALLBACK: readonly RTCIceServer[] = [
  { urls: 'stun:stun.l.google.com:19302' },
  { urls: 'stun:stun1.l.google.com:19302' },
];
const ANSWER_TIMEOUT_MS = 4_000;
/** The list is reloaded after this time, because the passwords for TURN servers expire. */
const FRESH_FOR_MS = 1_800_000;

let known = STUN_FALLBACK;
let fetchedAt = 0;

/** True if the list includes a relay, for clients that can't reach each other directly. */
export const hasTurnServer = (servers: readonly RTCIceServer[]): boolean =>
  servers.some(({ urls }) => [urls].flat().some(url => /^turns?:/i.test(url)));

/** Loads the list from the server. Never rejects: returns the last known list if that fails. */
export const fetchIceServers = singleFlight(async (): Promise<readonly RTCIceServer[]> => {
  try {
    const { iceServers } = await withTimeout(ANSWER_TIMEOUT_MS, api.ice());
    if (iceServers.length > 0) {
      known = iceServers;
      fetchedAt = Date.now();
    }
    if (!hasTurnServer(known))
      console.warn('[rtc] No TURN relay configured on the server: calls between strict NATs cannot connect');
  } catch (error) {
    console.warn('[rtc] Could not fetch ICE servers, using the last known list', error);
  }
  return known;
});

/** Returns the last known list. If that is old, also reloads it for next time. */
export function getIceServers(): readonly RTCIceServer[] {
  if (getMsSince(fetchedAt) > FRESH_FOR_MS) void fetchIceServers();
  return known;
}

/** With `relay`, only connects through a TURN server, if there is one. */
export const getConnectionConfig = (servers: readonly RTCIceServer[], relay = false): RTCConfiguration => ({
  iceServers: [...servers],
  bundlePolicy: 'max-bundle',
  iceTransportPolicy: relay && hasTurnServer(servers) ? 'relay' : 'all',
});
