import { useDelayedFlag } from '#core/time/useDelayedFlag.ts';
import { useCall } from '../stores/call.ts';
import type { CallState } from '../stores/callState.ts';

/** Whether the other person's connection is gone, and they may come back. */
export const isOtherMissing = ({ peers, peerSeen, otherLeft, connecting }: CallState): boolean =>
  peerSeen && !otherLeft && !connecting && Object.keys(peers).length === 0;

/** What the call screen says of the call; null while people simply talk. */
export function callStatus(call: CallState, name: string, isMissingForLong: boolean): string | null {
  const peers = Object.values(call.peers);
  if (call.connecting) return 'Connecting…';
  if (call.otherLeft) return `${name} left the call`;
  if (isMissingForLong || peers.some(({ link }) => link === 'reconnecting'))
    return `Reconnecting to ${name}…`;
  if (peers.length > 0) return peers[0]?.link === 'connecting' ? 'Connecting…' : null;
  // Once the other one was seen in the call, it was answered.
  return call.peerSeen ? null : 'Connecting…';
}

/** Shorter losses are not shown. */
const MISSED_AFTER_MS = 2_500;

/** The same for a view. */
export function useCallStatus(name: string): string | null {
  const isMissing = useDelayedFlag(useCall(isOtherMissing), MISSED_AFTER_MS);
  return useCall(call => callStatus(call, name, isMissing));
}
