import { Unplug } from 'lucide-react';
import { useEffect, useState } from 'react';
import { useChat } from '#core/messages/chat.ts';
import { reloadApp } from '#core/platform/reloadApp.ts';
import { Button } from '#ui/controls/Button.tsx';
import { isLinked } from '#voice/linkStates.ts';
import { useCall } from '#voice/stores/call.ts';
import { useVoice } from '#voice/stores/voice.ts';
import type { TalkState } from '#voice/talk/talkState.ts';
import { AppBanner } from './AppBanner.tsx';

/** Shorter interruptions are nobody's concern. */
const SHOW_AFTER_MS = 2_500;

/** Somebody is heard still: people's sound needs no server. */
const isHearing = ({ peers }: TalkState) => Object.values(peers).some(({ link }) => isLinked(link));

/** Tells that the live connection is gone, once it had been there. */
export function ReconnectingBanner() {
  const isDue = useChat(({ ready, connected }) => ready && !connected);
  return isDue && <LateBanner />;
}

function LateBanner() {
  const [isShown, setShown] = useState(false);
  const isInCall = useCall(({ status }) => status !== 'idle');
  const isInVoice = useVoice(({ channelId }) => channelId !== null);
  const isHeardInCall = useCall(isHearing);
  const isHeardInVoice = useVoice(isHearing);
  useEffect(() => {
    const timer = setTimeout(setShown, SHOW_AFTER_MS, true);
    return () => clearTimeout(timer);
  }, []);

  if (!isShown) return null;
  return (
    <AppBanner
      level="warn"
      icon={<Unplug aria-hidden="true" />}
      end={
        // A restart would end the talk.
        !isInCall &&
        !isInVoice && (
          <Button size="small" onClick={reloadApp}>
            Restart app
          </Button>
        )
      }
    >
      {isHeardInCall || isHeardInVoice
        ? 'Reconnecting to Quorvel… your call continues'
        : 'Reconnecting to Quorvel…'}
    </AppBanner>
  );
}
