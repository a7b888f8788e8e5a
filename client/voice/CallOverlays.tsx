import { useEffect, useState } from 'react';
import { lazyComponent } from '#core/lazyComponent.ts';
import { hear } from '#core/windowEvents.ts';
import { useCall } from './stores/call.ts';
import { useVoice } from './stores/voice.ts';

const Screen = lazyComponent(() => import('./call/CallScreen.tsx'));
const FloatingPicture = lazyComponent(() => import('./floating/FloatingPicture.tsx'));
const Ring = lazyComponent(() => import('./call/CallRing.tsx'));

/** The direct call while there is one, and for a moment why it has ended. */
export const CallOverlay = () =>
  useCall(({ status, endNotice }) => status === 'active' || endNotice !== null) && <Screen />;

export function CallRingOverlay() {
  const isRinging = useCall(({ status }) => status === 'incoming' || status === 'outgoing');
  useEffect(() => {
    // Whoever answers sees the call at once.
    if (isRinging) Screen.preload();
  }, [isRinging]);
  return isRinging && <Ring />;
}

export function PictureInPictureOverlay() {
  const isInCall = useCall(({ status }) => status === 'active');
  const isInChannel = useVoice(({ channelId }) => channelId !== null);
  const isTalking = isInCall || isInChannel;
  // It outlives the talk: a phone's floating window still has to say that it is over.
  const [isNeeded, setIsNeeded] = useState(isTalking);
  if (isTalking && !isNeeded) setIsNeeded(true);
  // A fresh page would end the talk.
  useEffect(
    () => (isTalking ? hear('quorvel:outdated', event => event.preventDefault()) : undefined),
    [isTalking],
  );
  return isNeeded && <FloatingPicture isTalking={isTalking} />;
}
