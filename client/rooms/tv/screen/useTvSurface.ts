import { useEffect, useEffectEvent, useRef } from 'react';
import { API_BASE } from '#core/platform/origins.ts';
import type { RoomVideo } from '../../session/loungeSession.ts';
import { createRoomTvSurface, type RoomTvSurface } from './tvSurface.ts';

type TvSurfaceOptions = {
  readonly video: RoomVideo | null;
  /** True if the TV shows the video, false if it shows a shared screen. */
  readonly isWatching: boolean;
  /** Increase this to reload the player. */
  readonly attempt: number;
  readonly volume: number;
  readonly isMuted: boolean;
  readonly hasCaptions: boolean;
  readonly onElement: (element: HTMLElement | null) => void;
  readonly onError: (text: string) => void;
  readonly onBlocked: () => void;
  readonly onEnded: () => void;
};

/**
 * Creates a player for each video, and keeps it in sync with the room. Returns a function that tries to play again, to be
 * called when the user presses something.
 */
export function useTvSurface(options: TvSurfaceOptions): (isMuted: boolean) => void {
  const { video, isWatching, attempt, volume, isMuted, hasCaptions, onElement } = options;
  const videoId = isWatching ? video?.videoId : null;
  const surface = useRef<RoomTvSurface>(null);

  const getOptions = useEffectEvent(() => options);
  const open = useEffectEvent(() => {
    const made = createRoomTvSurface({
      playerUrl: `${API_BASE}/lounge/player`,
      onElement,
      onError: text => getOptions().onError(text),
      onBlocked: () => getOptions().onBlocked(),
      onEnded: () => getOptions().onEnded(),
    });
    made.audio(volume, isMuted);
    made.cc(hasCaptions);
    if (video) made.update(video);
    return made;
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each video and each scene needs a new player
  useEffect(() => {
    if (!videoId) return;
    const made = open();
    surface.current = made;
    return () => {
      surface.current = null;
      made.dispose();
    };
  }, [videoId, attempt, onElement]);

  useEffect(() => {
    if (video) surface.current?.update(video);
  }, [video]);
  useEffect(() => surface.current?.audio(volume, isMuted), [volume, isMuted]);
  useEffect(() => surface.current?.cc(hasCaptions), [hasCaptions]);

  return muted => {
    surface.current?.audio(volume, muted);
    surface.current?.retry();
  };
}
