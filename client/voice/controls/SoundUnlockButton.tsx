import { Volume2 } from 'lucide-react';
import { useSyncExternalStore } from 'react';
import { Button } from '#ui/controls/Button.tsx';
import { isAutoplayBlocked, onAutoplayBlocked, retryBlockedAudio } from '../playback/remoteAudio.ts';

/** Shown while the browser keeps other people silent because the user hasn't pressed anything on the page yet. */
export function SoundUnlockButton() {
  const isBlocked = useSyncExternalStore(onAutoplayBlocked, isAutoplayBlocked);
  return (
    isBlocked && (
      <Button kind="primary" onClick={retryBlockedAudio}>
        <Volume2 /> Tap to turn on sound
      </Button>
    )
  );
}
