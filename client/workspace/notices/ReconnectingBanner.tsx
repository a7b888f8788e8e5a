import { Unplug } from 'lucide-react';
import { useState } from 'react';
import { startHub } from '#core/hub/chatHub.ts';
import { useChat } from '#core/messages/chat.ts';
import { reloadApp, wouldLoseData } from '#core/platform/reloadApp.ts';
import { isServerReachable } from '#core/requests/isServerReachable.ts';
import { RestartDialog } from '#parts/RestartDialog.tsx';
import { Button } from '#ui/controls/Button.tsx';
import { isLinked } from '#voice/linkStates.ts';
import { useCall } from '#voice/stores/call.ts';
import { isTalking } from '#voice/stores/talkOf.ts';
import { useVoice } from '#voice/stores/voice.ts';
import type { TalkState } from '#voice/talk/talkState.ts';
import { AppBanner } from './AppBanner.tsx';
import { useIsConnectionLost } from './useIsConnectionLost.ts';

/** Returns true if at least one person can still be heard. Sound doesn't need the server. */
const canHearSomeone = ({ peers }: TalkState) => Object.values(peers).some(({ link }) => isLinked(link));

/** Shown when the live connection is lost after it had worked. */
export function ReconnectingBanner() {
  return useIsConnectionLost() && <LostBanner />;
}

function LostBanner() {
  const [step, setStep] = useState<'idle' | 'checking' | 'unreachable' | 'confirming'>('idle');
  const isInCall = useCall(({ status }) => status !== 'idle');
  const isInVoice = useVoice(({ channelId }) => channelId !== null);
  const canHearCall = useCall(canHearSomeone);
  const canHearVoice = useVoice(canHearSomeone);

  /**
   * Reloads the app only if the server can be reached. Without a network, the browser would show its own error page instead
   * of everything that can still be read.
   */
  async function restart(): Promise<void> {
    setStep('checking');
    const isReachable = await startHub().then(() => false, isServerReachable);
    if (useChat.getState().connected || isTalking()) return setStep('idle');
    if (!isReachable) return setStep('unreachable');
    if (wouldLoseData()) return setStep('confirming');
    reloadApp();
  }

  let text = 'Reconnecting to Quorvel…';
  if (canHearCall || canHearVoice) text += ' your call continues';
  else if (step === 'unreachable')
    text = "Can't reach Quorvel. Still trying to reconnect. You can keep reading.";
  return (
    <>
      <AppBanner
        level="warn"
        icon={<Unplug aria-hidden="true" />}
        end={
          // No restart button during a talk, because a restart would end it.
          !isInCall &&
          !isInVoice && (
            <Button size="small" busy={step === 'checking' && 'Trying…'} onClick={restart}>
              Restart app
            </Button>
          )
        }
      >
        {text}
      </AppBanner>
      {step === 'confirming' && <RestartDialog onConfirm={reloadApp} onClose={() => setStep('idle')} />}
    </>
  );
}
