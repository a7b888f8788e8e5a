import { type RefObject, type SyntheticEvent, useEffect, useLayoutEffect, useState } from 'react';
import { useSettings } from '#core/settings/settings.ts';
import { toOutputDevice } from '#core/sounds/play.ts';
import { useConversation } from '../conversationContext.ts';

const finite = (seconds: number) => (Number.isFinite(seconds) ? seconds : 0);

/** What was started last. After its view has gone, its element still tells how far it was. */
let latest: { readonly element: HTMLMediaElement; readonly key: string } | null = null;

/** What the browser refuses to play, or the server to give, is paused again, and so is its button. */
const play = (element: HTMLMediaElement) => element.play().catch(() => element.pause());

/**
 * What a video or recording tells of itself while it plays, and the two things one does with both. The one that is started
 * pauses the one before, and is heard on the device of the user's choice.
 */
export function usePlayback(media: RefObject<HTMLMediaElement | null>, src: string) {
  const { id } = useConversation();
  const key = `${id} ${src}`;
  const [playing, setPlaying] = useState(false);
  const [position, setPosition] = useState(0);
  const [duration, setDuration] = useState(0);

  // It goes on as it was when its conversation is drawn anew, as beside a call.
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
    // Not every browser keeps a position that it is given earlier.
    element.addEventListener('loadedmetadata', seek, { once: true });
    // Browsers pause what has left the page, but only after this: then it was drawn anew at once.
    if (!paused) void play(element);
  }, [media, key]);

  useEffect(
    () =>
      useSettings.subscribe(({ outputDeviceId }, before) => {
        if (media.current && outputDeviceId !== before.outputDeviceId) void toOutputDevice(media.current);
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
      // The server could not give it, or it broke off, as recordings do that have no place to start from. Only this asks again.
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
        // The device may have been away before.
        void toOutputDevice(element);
        setPlaying(true);
      },
      onPause: () => setPlaying(false),
      onLoadedMetadata({ currentTarget: element }: SyntheticEvent<HTMLMediaElement>) {
        // Before it is played: nothing of a private message shall be heard elsewhere.
        void toOutputDevice(element);
        readDuration();
      },
      onDurationChange: readDuration,
      onTimeUpdate: () => setPosition(media.current?.currentTime ?? 0),
    },
  };
}
