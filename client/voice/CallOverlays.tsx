import { useEffect, useState } from 'react';
import { lazyComponent } from '#core/lazyComponent.ts';
import { hear } from '#core/windowEvents.ts';
import { ContainedCall } from './call/ContainedCall.tsx';
import { useCall } from './stores/call.ts';
import { useVoice } from './stores/voice.ts';

// Nobody waits for their code while it rings, whatever has become of the network or the server's files since the start.
const Screen = lazyComponent(() => import('./call/CallScreen.tsx'), 'soon');
const FloatingPicture = lazyComponent(() => import('./floating/FloatingPicture.tsx'), 'soon');
const Notice = lazyComponent(() => import('./TalkNotice.tsx'), 'soon');
const Ring = lazyComponent(() => import('./call/CallRing.tsx'), 'soon');

/** The direct call while there is one, and for a moment why it has ended. */
export const CallOverlay = () =>
  useCall(({ status, endNotice }) => status === 'active' || endNotice !== null) && (
    <ContainedCall>
      <Screen />
    </ContainedCall>
  );

/**
 * What there is to say of the voice channel. Shown over everything, since the channel's own screen is hidden in its 3D room
 * and after leaving.
 */
export function VoiceNoticeOverlay() {
  const notice = useVoice(state => state.notice);
  return notice && <Notice text={notice.text} />;
}

export function CallRingOverlay() {
  const isRinging = useCall(({ status }) => status === 'incoming' || status === 'outgoing');
  const otherId = useCall(({ other }) => other?.id);
  useEffect(() => {
    // A call that is answered right after the start shows at once, too.
    if (isRinging) Screen.preload();
  }, [isRinging]);
  return (
    isRinging && (
      <ContainedCall>
        {/* Who rings in the place of another comes up under the same finger. */}
        <Ring key={otherId} />
      </ContainedCall>
    )
  );
}

export function PictureInPictureOverlay() {
  const isInCall = useCall(({ status }) => status === 'active');
  const isInChannel = useVoice(({ channelId }) => channelId !== null);
  const isTalking = isInCall || isInChannel;
  // It outlives the talk: a phone's floating window still has to say that it is over.
  const [isNeeded, setIsNeeded] = useState(isTalking);
  if (isTalking && !isNeeded) setIsNeeded(true);
  const isRinging = useCall(({ status }) => status === 'incoming' || status === 'outgoing');
  const isBusy = isTalking || isRinging;
  // A fresh page would end the talk, or miss the call.
  useEffect(() => (isBusy ? hear('quorvel:outdated', event => event.preventDefault()) : undefined), [isBusy]);
  return isNeeded && <FloatingPicture isTalking={isTalking} />;
}
