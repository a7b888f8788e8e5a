import { useDelayedFlag } from '#core/time/useDelayedFlag.ts';
import type { CallSession } from '../callFocus.ts';
import { isLinked } from '../linkStates.ts';
import { useTalk } from '../stores/talkOf.ts';
import { isBotConnection } from '../talk/peers.ts';

/** A new link is there sooner as a rule. */
const LINKED_WITHIN_MS = 3_000;

/**
 * What to say of somebody from whom nothing comes, however present the server believes them; null while they are heard.
 * Bots link only while they play.
 */
export function useLinkTrouble(session: CallSession, connectionId: string | null): string | null {
  const isPerson = connectionId !== null && !isBotConnection(connectionId);
  const link = useTalk(session, ({ peers }) =>
    isPerson ? (peers[connectionId]?.link ?? 'connecting') : 'connected',
  );
  const isForLong = useDelayedFlag(!isLinked(link), LINKED_WITHIN_MS);
  if (link === 'reconnecting' || link === 'failed') return 'Reconnecting…';
  return isForLong ? 'Connecting…' : null;
}
