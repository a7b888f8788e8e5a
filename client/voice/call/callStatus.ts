import { useDelayedFlag } from '#core/time/useDelayedFlag.ts';
import { useCall } from '../stores/call.ts';
import type { CallState } from '../stores/callState.ts';

/** True if the other person has lost their connection and may come back. */
export const isOtherMissing = ({ peers, peerSeen, otherLeft, connecting }: CallState): boolean =>
  peerSeen && !otherLeft && !connecting && Object.keys(peers).length === 0;

/** Returns the status text for the call screen, or null while everything is normal. */
export function getCallStatus(call: CallState, name: string, isMissingForLong: boolean): string | null {
  const peers = Object.values(call.peers);
  if (call.connecting) return 'Connecting…';
  if (call.otherLeft) return `${name} left the call`;
  if (isMissingForLong || peers.some(({ link }) => link === 'reconnecting'))
    return `Reconnecting to ${name}…`;
  if (peers.length > 0) return peers[0]?.link === 'connecting' ? 'Connecting…' : null;
  // If the other person was already in the call, they are only missing, and no longer connecting for the first time.
  return call.peerSeen ? null : 'Connecting…';
}

/** Shorter disconnects are not shown. */
const MISSED_AFTER_MS = 2_500;

export function useCallStatus(name: string): string | null {
  const isMissing = useDelayedFlag(useCall(isOtherMissing), MISSED_AFTER_MS);
  return useCall(call => getCallStatus(call, name, isMissing));
}
