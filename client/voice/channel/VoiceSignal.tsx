/*
 * Reduces the links to all peers in the joined voice channel to one signal, that of the worst
 * link, and draws it as an indicator. The hook can also be used without the component.
 */
import { useShallow } from 'zustand/react/shallow';
import { findWorstPeer } from '../controls/linkText.ts';
import { SignalIndicator } from '../controls/SignalIndicator.tsx';
import type { LinkState } from '../linkStates.ts';
import { useVoice } from '../stores/voice.ts';
import type { VoiceState } from '../stores/voiceState.ts';

type Signal = readonly [connectionId: string | undefined, state: LinkState, bars: number];

/** Returns the signal of the worst link. The signal is full while the user is alone. */
function getSignal({ peers, connecting }: VoiceState, onlyReported: boolean): Signal {
  const reported = onlyReported
    ? Object.fromEntries(Object.entries(peers).filter(([, { link }]) => link !== undefined))
    : peers;
  // Without a peer to judge, both the id and the peer are undefined. The result is then
  // [undefined, 'connecting', 1] during connecting and [undefined, 'connected', 4] afterwards.
  const [connectionId, peer] = findWorstPeer(reported) ?? [];
  return [
    connectionId,
    peer?.link ?? (connecting ? 'connecting' : 'connected'),
    peer?.bars ?? (connecting ? 1 : 4),
  ];
}

/**
 * Each call builds a new tuple, so it must be compared item by item. Compared by reference, it
 * would look changed every time.
 */
export const useVoiceSignal = (onlyReported = false): Signal =>
  useVoice(useShallow(state => getSignal(state, onlyReported)));

type VoiceSignalProps = {
  /** Ignores links that haven't reported yet. */
  onlyReported?: boolean;
};

export default function VoiceSignal({ onlyReported }: VoiceSignalProps) {
  const [connectionId, state, bars] = useVoiceSignal(onlyReported);
  return <SignalIndicator talkKind="voice" connectionId={connectionId} bars={bars} state={state} />;
}
