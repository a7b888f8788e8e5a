import { Mic, MicOff } from 'lucide-react';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { useVoice } from '#voice/stores/voice.ts';

/** Mutes and unmutes. It stands in the room's bar, and in the header while that makes way. */
export function MicrophoneButton() {
  const isMuted = useVoice(state => state.muted);
  return (
    <IconButton
      data-toggle="talk"
      label={isMuted ? 'Unmute microphone' : 'Mute microphone'}
      kind={isMuted ? 'off' : undefined}
      onClick={useVoice.getState().toggleMute}
    >
      {isMuted ? <MicOff /> : <Mic />}
    </IconButton>
  );
}
