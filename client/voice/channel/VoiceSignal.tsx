import { useShallow } from 'zustand/react/shallow';
import { worstPeer } from '../controls/linkText.ts';
import { SignalIndicator } from '../controls/SignalIndicator.tsx';
import type { LinkState } from '../linkStates.ts';
import { useVoice } from '../stores/voice.ts';
import type { VoiceState } from '../stores/voiceState.ts';

type Signal = readonly [connectionId: string | undefined, state: LinkState, bars: number];

/** The worst link stands for the whole channel; alone in it, nothing can be wrong. */
function signalOf({ peers, connecting }: VoiceState, onlyReported: boolean): Signal {
  const reported = onlyReported
    ? Object.fromEntries(Object.entries(peers).filter(([, { link }]) => link !== undefined))
    : peers;
  const [connectionId, peer] = worstPeer(reported) ?? [];
  return [
    connectionId,
    peer?.link ?? (connecting ? 'connecting' : 'connected'),
    peer?.bars ?? (connecting ? 1 : 4),
  ];
}

/** How the joined voice channel is connected. */
export const useVoiceSignal = (onlyReported = false): Signal =>
  useVoice(useShallow(state => signalOf(state, onlyReported)));

type VoiceSignalProps = {
  /** Leaves out the links that are only being made. */
  onlyReported?: boolean;
  className?: string;
};

export default function VoiceSignal({ onlyReported, className }: VoiceSignalProps) {
  const [connectionId, state, bars] = useVoiceSignal(onlyReported);
  const { linkStats, diagnostics } = useVoice.getState();
  return (
    <SignalIndicator
      bars={bars}
      state={state}
      className={className}
      getStats={() => linkStats(connectionId)}
      getDiagnostics={diagnostics}
    />
  );
}
