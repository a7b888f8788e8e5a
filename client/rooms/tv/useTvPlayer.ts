import { useState } from 'react';
import { create } from 'zustand';
import { ignoreFailure } from '#core/async.ts';
import type { LoungeSession, RoomVideo } from '../session/loungeSession.ts';
import { useTvSurface } from './screen/useTvSurface.ts';
import type { useTvActions } from './useTvActions.ts';

/** The user's volume for the TV in all rooms, until the page is closed. */
const useTvSound = create(() => ({ volume: 50, isMuted: false }));

const BLOCKED = 'Playback was blocked. Click Enable sound to start watching locally.';

type TvPlayerOptions = {
  readonly video: RoomVideo | null;
  readonly session: LoungeSession | null;
  readonly actions: Pick<ReturnType<typeof useTvActions>, 'showError' | 'clearError'>;
  readonly isWatching: boolean;
  readonly isDeafened: boolean;
  /** Volume of the TV at the user's position, from 0 to 1. */
  readonly gain: number;
  readonly onElement: (element: HTMLElement | null) => void;
};

/** Plays the room's video on this device. Returns the state and the controls of its sound and captions. */
export function useTvPlayer(options: TvPlayerOptions) {
  const { video, session, actions, isWatching, isDeafened, gain, onElement } = options;
  const { showError, clearError } = actions;
  const { volume, isMuted } = useTvSound();
  /** True if the browser has blocked playback with sound, which it only allows after the user has pressed something. */
  const [isBlocked, setBlocked] = useState(false);
  const isMutedHere = isMuted || isBlocked;
  const [hasCaptions, setCaptions] = useState(false);
  const [retries, setRetries] = useState(0);

  const playAgain = useTvSurface({
    video,
    isWatching,
    attempt: retries,
    volume: volume * gain,
    isMuted: isMutedHere || isDeafened,
    hasCaptions,
    onElement,
    onError: showError,
    onBlocked() {
      setBlocked(true);
      showError(BLOCKED);
    },
    onEnded() {
      if (session && video)
        void ignoreFailure(session.queueNext(video.revision), 'every page reports the end');
    },
  });

  return {
    volume,
    setVolume: (chosen: number) => useTvSound.setState({ volume: chosen }),
    isMuted: isMutedHere,
    toggleSound() {
      setBlocked(false);
      useTvSound.setState({ isMuted: !isMutedHere });
      clearError();
      playAgain(!isMutedHere || isDeafened);
    },
    hasCaptions,
    toggleCaptions: () => setCaptions(!hasCaptions),
    retry() {
      clearError();
      setRetries(retries + 1);
    },
  };
}
