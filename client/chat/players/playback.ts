import { type RefObject, useState } from 'react';

const finite = (seconds: number) => (Number.isFinite(seconds) ? seconds : 0);

/** What a video or recording tells of itself while it plays, and the two things one does with both. */
export function usePlayback(media: RefObject<HTMLMediaElement | null>) {
  const [playing, setPlaying] = useState(false);
  const [position, setPosition] = useState(0);
  const [duration, setDuration] = useState(0);

  const readDuration = () => setDuration(finite(media.current?.duration ?? 0));
  return {
    playing,
    position,
    duration,
    setDuration,
    onToggle() {
      // A browser that refuses to play leaves the button as it was.
      if (media.current?.paused) media.current.play().catch(() => setPlaying(false));
      else media.current?.pause();
    },
    onSeek(seconds: number) {
      if (media.current) media.current.currentTime = seconds;
      setPosition(seconds);
    },
    events: {
      onPlay: () => setPlaying(true),
      onPause: () => setPlaying(false),
      onLoadedMetadata: readDuration,
      onDurationChange: readDuration,
      onTimeUpdate: () => setPosition(media.current?.currentTime ?? 0),
    },
  };
}
