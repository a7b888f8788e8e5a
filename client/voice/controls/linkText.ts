import { LINK_STATE_LABELS, type LinkState } from '../linkStates.ts';
import type { LinkStats } from '../mesh/linkStats.ts';
import { isBotConnection } from '../talk/peers.ts';
import type { ByPeer, TalkPeer } from '../talk/talkState.ts';

/**
 * Returns the peer with the worst link, or the first of several. A link that hasn't reported yet counts as one bar. Ignores
 * bots, which only connect while they play something.
 */
export function findWorstPeer(
  peers: ByPeer<TalkPeer>,
): readonly [connectionId: string, peer: TalkPeer] | undefined {
  const getBars = ({ bars = 1 }: TalkPeer) => bars;
  return Object.entries(peers)
    .filter(([connectionId]) => !isBotConnection(connectionId))
    .reduce<readonly [string, TalkPeer] | undefined>(
      (worst, entry) => (worst && getBars(worst[1]) <= getBars(entry[1]) ? worst : entry),
      undefined,
    );
}

/** Returns the text for a dock: a problem with the link, or else what the user is sending. */
export function getTalkText(
  link: LinkState,
  sends: { readonly cameraOn: boolean; readonly screenOn: boolean },
) {
  if (link !== 'connected') return LINK_STATE_LABELS[link];
  if (sends.cameraOn) return 'Video Connected';
  return sends.screenOn ? 'Screen Sharing' : 'Voice Connected';
}

const UNKNOWN = 'n/a';
const formatValue = (value: number | null | undefined, unit: string) =>
  typeof value === 'number' ? `${Math.round(value)} ${unit}` : UNKNOWN;

function getRouteText({ route, protocol }: LinkStats): string {
  if (route === 'unknown') return UNKNOWN;
  if (route === 'direct') return 'Direct';
  return protocol ? `Relay (TURN, ${protocol})` : 'Relay (TURN)';
}

export const getLinkDetails = (stats: LinkStats | null): readonly (readonly [string, string])[] => [
  ['Ping', formatValue(stats?.rttMs, 'ms')],
  ['Packet loss', stats ? `${(stats.loss * 100).toFixed(1)} %` : UNKNOWN],
  ['Jitter', formatValue(stats?.jitterMs, 'ms')],
  ['Route', stats ? getRouteText(stats) : UNKNOWN],
  ['Traffic', stats ? `${stats.kbpsIn} / ${stats.kbpsOut} kbps` : UNKNOWN],
];
