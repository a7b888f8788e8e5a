import { toggleOwnSound, useOwnSound } from './ownSound.ts';
import { DeafenButton, MuteButton } from './TalkButtons.tsx';

/** Mute and deafen at one's own name. */
export function OwnSoundButtons() {
  return (
    <>
      <MuteButton isOff={useOwnSound('muted')} onClick={() => toggleOwnSound('muted')} />
      <DeafenButton isOff={useOwnSound('deafened')} onClick={() => toggleOwnSound('deafened')} />
    </>
  );
}
