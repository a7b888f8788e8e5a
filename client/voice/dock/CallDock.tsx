/*
 * Shows the direct call in the shared dock. One selector reduces the call store to a text, a link
 * state and a head count, and the dock's buttons act on the store through its own actions.
 */
import { useShallow } from 'zustand/react/shallow';
import type { PublicUser } from '#contract/people/session.ts';
import { CallSignal } from '../call/CallSignal.tsx';
import { getTalkText } from '../controls/linkText.ts';
import { PipButton } from '../controls/PipButton.tsx';
import { QualityMenu } from '../controls/QualityMenu.tsx';
import { CameraButton, ScreenButton } from '../controls/TalkButtons.tsx';
import { LINK_STATE_LABELS } from '../linkStates.ts';
import { useCall } from '../stores/call.ts';
import type { CallState } from '../stores/callState.ts';
import { Dock } from './Dock.tsx';

/**
 * The order decides: a call that is still connecting says so even if a peer is listed, and a
 * listed peer wins over an earlier departure. Without a peer, the text tells whether the other
 * person left, was seen before, or has yet to appear.
 */
export function getCallDockText(call: CallState, name: string): string {
  const [peer] = Object.values(call.peers);
  const link = peer?.link ?? 'connecting';
  if (call.connecting) return LINK_STATE_LABELS.connecting;
  if (peer) return getTalkText(link, call);
  if (call.otherLeft) return `${name} left`;
  return call.peerSeen ? 'Waiting for peer' : LINK_STATE_LABELS.connecting;
}

export function CallDock({ other }: { other: PublicUser }) {
  // The selector builds a new array each time, so it needs the shallow comparison to avoid a
  // render for every change in the call. The count adds the user to the peers: one peer gives 2.
  const [text, link, count] = useCall(
    useShallow(call => {
      const peers = Object.values(call.peers);
      return [
        getCallDockText(call, other.displayName),
        peers[0]?.link ?? 'connecting',
        peers.length + 1,
      ] as const;
    }),
  );
  const { setDocked, endCall } = useCall.getState();
  return (
    <Dock
      talkKind="direct"
      label="Direct call"
      signal={<CallSignal />}
      count={count}
      link={link}
      text={text}
      name={other.displayName}
      openLabel="Open direct call"
      onOpen={() => setDocked(false)}
      leaveLabel="Leave direct call"
      onLeave={endCall}
    >
      <CameraButton talkKind="direct" />
      <ScreenButton talkKind="direct" />
      <QualityMenu talkKind="direct" />
      <PipButton talkKind="direct" />
    </Dock>
  );
}
