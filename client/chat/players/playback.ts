import { type RefObject, type SyntheticEvent, useEffect, useLayoutEffect, useState } from 'react';
import { useSettings } from '#core/settings/settings.ts';
import { setOutputDevice } from '#core/sounds/play.ts';
import { useConversation } from '../conversationContext.ts';

const finite = (seconds: number) => (Number.isFinite(seconds) ? seconds : 0);

/** The player that was started last. After its view is removed, its element still has the playback position. */
let latest: { readonly element: HTMLMediaElement; readonly key: string } | null = null;

/** Starts playback. If that fails, pauses the player again, so that its button shows the right state. */
const play = (element: HTMLMediaElement) => element.play().catch(() => element.pause());

/**
 * The playback state and controls of a video or recording. Starting one pauses the previous one. The sound goes to the
 * output device chosen by the user.
 */
export function usePlayback(media: RefObject<HTMLMediaElement | null>, src: string) {
  const { id } = useConversation();
  const key = `${id} ${src}`;
  const [playing, setPlaying] = useState(false);
  const [position, setPosition] = useState(0);
  const [duration, setDuration] = useState(0);

  // Playback continues when the conversation is rendered again, as when it moves beside a call.
  useLayoutEffect(() => {
    const { current: element } = media;
    if (!element || latest?.key !== key || latest.element.isConnected) return;
    const { currentTime, volume, muted, paused } = latest.element;
    latest = { element, key };
    Object.assign(element, { volume, muted });
    const seek = () => {
      element.currentTime = currentTime;
    };
    seek();
    // Wait for the metadata, because some browsers ignore a position that is set earlier.
    element.addEventListener('loadedmetadata', seek, { once: true });
    // Browsers only pause a removed element after this code has run. So if the old element isn't paused,
    // it was playing until now.
    if (!paused) void play(element);
  }, [media, key]);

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
        if (latest?.element !== element) latest?.element.pause();
        latest = { element, key };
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
