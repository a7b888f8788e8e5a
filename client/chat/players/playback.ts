import { type RefObject, type SyntheticEvent, useEffect, useState } from 'react';
import { useSettings } from '#core/settings/settings.ts';
import { setOutputDevice } from '#core/sounds/play.ts';

const finite = (seconds: number) => (Number.isFinite(seconds) ? seconds : 0);

/** The player that was started last. */
let latest: HTMLMediaElement | null = null;

/** Starts playback. If that fails, pauses the player again, so that its button shows the right state. */
const play = (element: HTMLMediaElement) => element.play().catch(() => element.pause());

/**
 * The playback state and controls of a video or recording. Starting one pauses the previous one. The sound goes to the
 * output device chosen by the user.
 */
export function usePlayback(media: RefObject<HTMLMediaElement | null>) {
  const [playing, setPlaying] = useState(false);
  const [position, setPosition] = useState(0);
  const [duration, setDuration] = useState(0);

  useEffect(
    () =>
      useSettings.subscribe(({ outputDeviceId }, before) => {
        if (media.current && outputDeviceId !== before.outputDeviceId) void setOutputDevice(media.current);
      }),
    [media],
  );

  const readDuration = () => setDuration(finite(media.current?.duration ?? 0));
  return {
    playing,
    position,
    duration,
    setDuration,
    onToggle() {
      const { current: element } = media;
      if (!element?.paused) return element?.pause();
      // The server could not send the file, or loading was interrupted and can't be resumed. Only `load` requests it again.
      if (element.error || element.networkState === HTMLMediaElement.NETWORK_NO_SOURCE) element.load();
      void play(element);
    },
    onSeek(seconds: number) {
      if (media.current) media.current.currentTime = seconds;
      setPosition(seconds);
    },
    events: {
      onPlay({ currentTarget: element }: SyntheticEvent<HTMLMediaElement>) {
        if (latest !== element) latest?.pause();
        latest = element;
        // Tries the chosen output device again, because it may have been disconnected before.
        void setOutputDevice(element);
        setPlaying(true);
      },
      onPause: () => setPlaying(false),
      onLoadedMetadata({ currentTarget: element }: SyntheticEvent<HTMLMediaElement>) {
        // Set the device before playback starts, so that no part of a private message is heard on another device.
        void setOutputDevice(element);
        readDuration();
      },
      onDurationChange: readDuration,
      onTimeUpdate: () => setPosition(media.current?.currentTime ?? 0),
    },
  };
}
