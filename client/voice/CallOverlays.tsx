import { useEffect, useState } from 'react';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { ContainedCall } from './call/ContainedCall.tsx';
import { useCall } from './stores/call.ts';
import { useVoice } from './stores/voice.ts';

// Loaded soon after the app starts, and not only when a call rings: the connection may be slow by then, or the server may
// only have a newer version of the files.
const Screen = lazyComponent(() => import('./call/CallScreen.tsx'), 'soon');
const FloatingPicture = lazyComponent(() => import('./floating/FloatingPicture.tsx'), 'soon');
const Notice = lazyComponent(() => import('./TalkNotice.tsx'), 'soon');
const Ring = lazyComponent(() => import('./call/CallRing.tsx'), 'soon');

/** The direct call. After it has ended, shows the reason for a moment. */
export const CallOverlay = () =>
  useCall(({ status, endNotice }) => status === 'active' || endNotice !== null) && (
    <ContainedCall>
      <Screen />
    </ContainedCall>
  );

/**
 * Notices about the voice channel. Shown over everything, because the channel's own screen isn't visible in the 3D room
 * or after the user has left.
 */
export function VoiceNoticeOverlay() {
  const notice = useVoice(state => state.notice);
  return notice && <Notice text={notice} />;
}

export function CallRingOverlay() {
  const isRinging = useCall(({ status }) => status === 'incoming' || status === 'outgoing');
  const otherId = useCall(({ other }) => other?.id);
  useEffect(() => {
    // Load the screen while the call rings, so that it appears immediately even if the app has just started.
    if (isRinging) Screen.preload();
  }, [isRinging]);
  return (
    isRinging && (
      <ContainedCall>
        {/* If another person calls instead, the React key creates new buttons. They are disabled at first, because they appear under the same finger. */}
        <Ring key={otherId} />
      </ContainedCall>
    )
  );
}

export function PictureInPictureOverlay() {
  const isInCall = useCall(({ status }) => status === 'active');
  const isInChannel = useVoice(({ channelId }) => channelId !== null);
  const isTalking = isInCall || isInChannel;
  // Keep rendering the floating picture after the talk, because a phone's floating window still has to
  // show that the talk has ended.
  const [isNeeded, setIsNeeded] = useState(isTalking);
  if (isTalking && !isNeeded) setIsNeeded(true);
  return isNeeded && <FloatingPicture isTalking={isTalking} />;
}
