/*
 * Shows the connection quality of the direct call, read from the first entry in `peers`.
 */
import { useShallow } from 'zustand/react/shallow';
import { SignalIndicator } from '../controls/SignalIndicator.tsx';
import { useCall } from '../stores/call.ts';

export function CallSignal() {
  // The selector builds a new array each time. `useShallow` compares its items, so that equal
  // values don't cause another render.
  const [bars, state] = useCall(
    useShallow(({ peers }) => {
      const [peer] = Object.values(peers);
      // Before there is a peer, this gives one bar and "connecting".
      return [peer?.bars ?? 1, peer?.link ?? 'connecting'] as const;
    }),
  );
  return <SignalIndicator talkKind="direct" bars={bars} state={state} />;
}
