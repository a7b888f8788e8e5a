import { singleFlight, within } from '#core/async.ts';
import { api } from '#core/requests/api.ts';
import { msSince } from '#core/time/msSince.ts';

/** The servers through which two clients find a way to each other, for every mesh of the page. */

const STUN_FALLBACK: readonly RTCIceServer[] = [
  { urls: 'stun:stun.l.google.com:19302' },
  { urls: 'stun:stun1.l.google.com:19302' },
];
const ANSWERED_WITHIN_MS = 4_000;
/** Relays give out passwords that expire. */
const FRESH_FOR_MS = 1_800_000;

let known = STUN_FALLBACK;
let fetchedAt = 0;

/** Whether one of them can relay, for clients that cannot reach each other. */
export const hasTurnServer = (servers: readonly RTCIceServer[]): boolean =>
  servers.some(({ urls }) => [urls].flat().some(url => /^turns?:/i.test(url)));

/** Asks the server for the list. Never fails: then the last known one is given. */
export const fetchIceServers = singleFlight(async (): Promise<readonly RTCIceServer[]> => {
  try {
    const { iceServers } = await within(ANSWERED_WITHIN_MS, api.ice());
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

/** The list as it is known now. An old one is renewed for the next time. */
export function currentIceServers(): readonly RTCIceServer[] {
  if (msSince(fetchedAt) > FRESH_FOR_MS) void fetchIceServers();
  return known;
}

/** `relay`: only ways through a relay, if there is one. */
export const peerConnectionConfig = (servers: readonly RTCIceServer[], relay = false): RTCConfiguration => ({
  iceServers: [...servers],
  bundlePolicy: 'max-bundle',
  iceTransportPolicy: relay && hasTurnServer(servers) ? 'relay' : 'all',
});
