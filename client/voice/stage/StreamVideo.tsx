import { memo, useEffect, useRef } from 'react';
import { ignoreFailure } from '#core/async.ts';
import { combineStops } from '#core/listeners.ts';
import { retainVideoTrack } from './videoRetention.ts';

type StreamVideoProps = {
  stream: MediaStream;
  /** True for other people's video. It is only decoded while it is visible. */
  remote: boolean;
  /** True for the user's own face, which is shown as in a mirror. */
  mirrored?: boolean;
};

const listen = (target: EventTarget, event: string, callback: () => void) => {
  target.addEventListener(event, callback);
  return () => target.removeEventListener(event, callback);
};

/** Shows a stream, even when its tracks change. Returns a function that stops it. */
function showStream(video: HTMLVideoElement, stream: MediaStream, remote: boolean): () => void {
  const play = () => void ignoreFailure(video.play(), 'it plays when the page is seen or touched');
  let shown: readonly MediaStreamTrack[] = [];
  let stopTracks: (() => void) | undefined;

  function follow(tracks: readonly MediaStreamTrack[]) {
    stopTracks?.();
    stopTracks = combineStops(tracks.map(track => listen(track, 'unmute', play)));
    if (remote) {
      for (const track of tracks) if (!shown.includes(track)) retainVideoTrack(track, 1);
      for (const track of shown) if (!tracks.includes(track)) retainVideoTrack(track, -1);
    }
    shown = tracks;
  }
  const update = () => {
    follow(stream.getVideoTracks());
    play();
  };
  const onVisibility = () => {
    if (remote) for (const track of shown) retainVideoTrack(track, 0);
    if (!document.hidden) play();
  };

  video.srcObject = stream;
  update();
  const stop = combineStops([
    listen(stream, 'addtrack', update),
    listen(stream, 'removetrack', update),
    listen(document, 'visibilitychange', onVisibility),
  ]);
  return () => {
    stop();
    follow([]);
    video.srcObject = null;
  };
}

/** Shows the video of a stream. Its sound is played elsewhere. */
export const StreamVideo = memo(function StreamVideo({ stream, remote, mirrored }: StreamVideoProps) {
  const video = useRef<HTMLVideoElement>(null);
  useEffect(() => {
    const element = video.current;
    if (!element) return;
    const markShape = () => {
      const { videoWidth, videoHeight } = element;
      if (videoWidth) element.dataset.shape = videoWidth >= videoHeight ? 'landscape' : 'portrait';
    };
    return combineStops([
      listen(element, 'loadedmetadata', markShape),
      listen(element, 'resize', markShape),
      showStream(element, stream, remote),
    ]);
  }, [stream, remote]);
  return (
    <video
      ref={video}
      autoPlay
      playsInline
      muted
      // Firefox would show its own button in front of the video, which would get presses that are meant for the tile.
      disablePictureInPicture
      className={mirrored ? 'mirrored' : undefined}
    />
  );
});
