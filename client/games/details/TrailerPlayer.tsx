import type Hls from 'hls.js';
import { useEffect, useRef, useState } from 'react';
import { ignoreFailure } from '#core/async.ts';
import { Button } from '#ui/controls/Button.tsx';
import styles from './viewer.module.css';

const HLS_TYPE = 'application/vnd.apple.mpegurl';

type TrailerPlayerProps = {
  /** The address of an HLS stream. */
  src: string;
  poster: string;
  onYouTube(): void;
};

const play = (video: HTMLVideoElement) =>
  void ignoreFailure(video.play(), 'browsers may want a press first, and the controls are there');

/** Plays a stream where the browser cannot. Gives the function that ends it. */
function playWithLibrary(video: HTMLVideoElement, src: string, onState: (state: 'ready' | 'failed') => void) {
  let player: Hls | undefined;
  let isWanted = true;
  import('hls.js').then(
    ({ default: Hls }) => {
      if (!isWanted) return;
      if (!Hls.isSupported()) {
        onState('failed');
        return;
      }
      // Its worker would be a script from nowhere, which the page forbids.
      player = new Hls({ enableWorker: false });
      player.on(Hls.Events.MANIFEST_PARSED, () => {
        onState('ready');
        play(video);
      });
      player.on(Hls.Events.ERROR, (_, { fatal }) => fatal && onState('failed'));
      player.attachMedia(video);
      player.loadSource(src);
    },
    () => isWanted && onState('failed'),
  );
  return () => {
    isWanted = false;
    player?.destroy();
  };
}

/** One trailer. Mount it anew for another one. */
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
      // Or it would go on loading.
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
