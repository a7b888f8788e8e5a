import { HeadphoneOff, Headphones, Mic, MicOff } from 'lucide-react';
import { IconButton } from '#ui/controls/IconButton.tsx';

/** The buttons to mute and deafen, which are always shown next to the user's name, and in every talk. */

type SoundButtonProps = {
  isOff: boolean;
  onClick(): void;
};

export const MuteButton = ({ isOff, onClick }: SoundButtonProps) => (
  <IconButton
    label={isOff ? 'Unmute' : 'Mute'}
    kind={isOff ? 'off' : undefined}
    data-talk-button
    aria-pressed={isOff}
    onClick={onClick}
  >
    {isOff ? <MicOff /> : <Mic />}
  </IconButton>
);

export const DeafenButton = ({ isOff, onClick }: SoundButtonProps) => (
  <IconButton
    label={isOff ? 'Undeafen' : 'Deafen'}
    kind={isOff ? 'off' : undefined}
    data-talk-button
    aria-pressed={isOff}
    onClick={onClick}
  >
    {isOff ? <HeadphoneOff /> : <Headphones />}
  </IconButton>
);
