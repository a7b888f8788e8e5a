import { isLinked, LINK_STATE_LABELS, type LinkState } from '../linkStates.ts';
import type { LinkStats } from '../mesh/linkStats.ts';
import { isBotConnection } from '../talk/peers.ts';
import type { ByPeer, TalkPeer } from '../talk/talkState.ts';

/**
 * The peer whose link is the worst; the first of them. What has not reported yet counts as one bar. Two kinds tell nothing
 * of the user's own connection: bots, which link whenever they have something to play, and people who have lost theirs.
 */
export function worstPeer(
  peers: ByPeer<TalkPeer>,
): readonly [connectionId: string, peer: TalkPeer] | undefined {
  const barsOf = ({ bars = 1 }: TalkPeer) => bars;
  return Object.entries(peers)
    .filter(
      ([connectionId, { isLost, link }]) => !isBotConnection(connectionId) && (!isLost || isLinked(link)),
    )
    .reduce<readonly [string, TalkPeer] | undefined>(
      (worst, entry) => (worst && barsOf(worst[1]) <= barsOf(entry[1]) ? worst : entry),
      undefined,
    );
}

/** What a dock says of a link, and of what the user sends over it. */
export function talkText(link: LinkState, sends: { readonly cameraOn: boolean; readonly screenOn: boolean }) {
  if (link !== 'connected') return LINK_STATE_LABELS[link];
  if (sends.cameraOn) return 'Video Connected';
  return sends.screenOn ? 'Screen Sharing' : 'Voice Connected';
}

const UNKNOWN = 'n/a';
const inUnit = (value: number | null | undefined, unit: string) =>
  typeof value === 'number' ? `${Math.round(value)} ${unit}` : UNKNOWN;

function routeText({ route, protocol }: LinkStats): string {
  if (route === 'unknown') return UNKNOWN;
  if (route === 'direct') return 'Direct';
  return protocol ? `Relay (TURN, ${protocol})` : 'Relay (TURN)';
}

/** How a link does, for people who want to know. */
export const linkDetails = (stats: LinkStats | null): readonly (readonly [string, string])[] => [
  ['Ping', inUnit(stats?.rttMs, 'ms')],
  ['Packet loss', stats ? `${(stats.loss * 100).toFixed(1)} %` : UNKNOWN],
  ['Jitter', inUnit(stats?.jitterMs, 'ms')],
  ['Route', stats ? routeText(stats) : UNKNOWN],
  ['Traffic', stats ? `${stats.kbpsIn} / ${stats.kbpsOut} kbps` : UNKNOWN],
];
