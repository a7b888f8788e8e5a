import type Hls from 'hls.js';
import { useEffect, useRef, useState } from 'react';
import { ignoreFailure } from '#core/async.ts';
import { Button } from '#ui/controls/Button.tsx';
import styles from './viewer.module.css';

const HLS_TYPE = 'application/vnd.apple.mpegurl';

type TrailerPlayerProps = {
  /** URL of an HLS stream. */
  src: string;
  poster: string;
  onYouTube(): void;
};

const play = (video: HTMLVideoElement) =>
  void ignoreFailure(video.play(), 'some browsers only play after a press, and the controls are visible');

/** Plays an HLS stream in browsers without native support. Returns a function that stops it. */
function playWithLibrary(video: HTMLVideoElement, src: string, onState: (state: 'ready' | 'failed') => void) {
  let player: Hls | undefined;
  let isActive = true;
  import('hls.js').then(
    ({ default: Hls }) => {
      if (!isActive) return;
      if (!Hls.isSupported()) {
        onState('failed');
        return;
      }
      // The library's worker would run generated code, which the page's content security policy forbids.
      player = new Hls({ enableWorker: false });
      player.on(Hls.Events.MANIFEST_PARSED, () => {
        onState('ready');
        play(video);
      });
      player.on(Hls.Events.ERROR, (_, { fatal }) => fatal && onState('failed'));
      player.attachMedia(video);
      player.loadSource(src);
    },
    () => isActive && onState('failed'),
  );
  return () => {
    isActive = false;
    player?.destroy();
  };
}

/** Plays a trailer. Pass a `key`, so that each trailer gets a new player. */
export function TrailerPlayer({ src, poster, onYouTube }: TrailerPlayerProps) {
  const ref = useRef<HTMLVideoElement>(null);
  const [state, setState] = useState<'loading' | 'ready' | 'failed'>('loading');
  useEffect(() => {
    const video = ref.current;
    if (!video) return;
    if (!video.canPlayType(HLS_TYPE)) return playWithLibrary(video, src, setState);
    video.src = src;
    play(video);
    return () => {
      // Without this, the browser would continue to download the video.
      video.removeAttribute('src');
      video.load();
    };
  }, [src]);
  return (
    <div className={styles.trailer}>
      {/* biome-ignore lint/a11y/useMediaCaption: the store has none */}
      <video
        ref={ref}
        controls
        playsInline
        poster={poster}
        onLoadedMetadata={() => setState('ready')}
        onError={({ currentTarget }) => currentTarget.error && setState('failed')}
      />
      {state === 'loading' && <p role="status">Loading trailer…</p>}
      {state === 'failed' && (
        <div role="alert">
          <p>This trailer could not play here.</p>
          <Button onClick={onYouTube}>Search YouTube</Button>
        </div>
      )}
    </div>
  );
}
