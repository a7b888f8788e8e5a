import { Mic, MicOff } from 'lucide-react';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { useVoice } from '#voice/stores/voice.ts';

/** Mutes and unmutes the user. Shown in the room's toolbar, or in the header while the toolbar is hidden. */
export function MicrophoneButton() {
  const isMuted = useVoice(state => state.muted);
  return (
    <IconButton
      data-talk-button
      label={isMuted ? 'Unmute microphone' : 'Mute microphone'}
      kind={isMuted ? 'off' : undefined}
      onClick={useVoice.getState().toggleMute}
    >
      {isMuted ? <MicOff /> : <Mic />}
    </IconButton>
  );
}
