import { useDelayedFlag } from '#core/time/useDelayedFlag.ts';
import { isLinked } from '../linkStates.ts';
import { useTalk } from '../stores/talkOf.ts';
import { isBotConnection } from '../talk/peers.ts';
import type { TalkKind } from '../talk/talkState.ts';

/** New links are usually connected within this time. */
const USUAL_CONNECT_MS = 3_000;

/**
 * Returns the text to show about someone who is in the talk but can't be heard, because their link isn't connected. Returns
 * null for connected people, and for bots, which only connect while they play something.
 */
export function useLinkTrouble(talkKind: TalkKind, connectionId: string | null): string | null {
  const isPerson = connectionId !== null && !isBotConnection(connectionId);
  const link = useTalk(talkKind, ({ peers }) =>
    isPerson ? (peers[connectionId]?.link ?? 'connecting') : 'connected',
  );
  const isForLong = useDelayedFlag(!isLinked(link), USUAL_CONNECT_MS);
  if (link === 'reconnecting' || link === 'failed') return 'Reconnecting…';
  return isForLong ? 'Connecting…' : null;
}
