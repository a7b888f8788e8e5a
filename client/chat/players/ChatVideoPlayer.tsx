import { Download } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { useAction } from '#core/actions/useAction.ts';
import { ignoreFailure } from '#core/async.ts';
import { isWritingMessage } from '#core/input/mouseFocus.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Glass } from '#ui/glass/Glass.tsx';
import { focusNear } from '#ui/layers/focus/focusNear.ts';
import { useCoveredText } from '#ui/layers/focus/useCoveredText.ts';
import { formatClock } from '#ui/player/formatClock.ts';
import { PlayerBar, PlayOver } from '#ui/player/PlayerBar.tsx';
import { playerKeys } from '#ui/player/playerKeys.ts';
import { downloadMedia } from '../photo/downloadMedia.ts';
import { usePlayback } from './playback.ts';
import styles from './players.module.css';
import { getVideoSources } from './videoSources.ts';

type ChatVideoPlayerProps = {
  readonly src: string;
  /** File name for downloads. */
  readonly name?: string;
  readonly alt?: string;
  /** Called if the browser can't play any of the sources, or the server doesn't have them. */
  onUnplayable?(): void;
};

/** Resolves to the URL once the picture has loaded. If a poster is missing, browsers show nothing at all. */
async function loadStill(url: string): Promise<string> {
  const still = new Image();
  still.src = url;
  await still.decode();
  return url;
}

type PhoneVideo = HTMLVideoElement & { webkitEnterFullscreen?(): void };

/** A video in a conversation. It loads when the user plays it. */
export default function ChatVideoPlayer({ src, name, alt, onUnplayable }: ChatVideoPlayerProps) {
  const player = useRef<HTMLDivElement>(null);
  const stage = useRef<HTMLDivElement>(null);
  const video = useRef<HTMLVideoElement>(null);
  const { playing, position, duration, onToggle, onSeek, events } = usePlayback(video);
  const hasStarted = playing || position > 0;
  const [{ volume, muted }, setSound] = useState({ volume: 1, muted: false });
  const [buffered, setBuffered] = useState(0);
  const [fullScreen, setFullScreen] = useState(false);
  useCoveredText(stage, fullScreen);
  const { busy, run } = useAction();
  const { poster, sources } = getVideoSources(src);
  const { data: still } = useLoaded(poster ?? null, { load: async () => poster && loadStill(poster) });

  useEffect(() => {
    const updateFullScreen = () => setFullScreen(document.fullscreenElement === player.current);
    document.addEventListener('fullscreenchange', updateFullScreen);
    return () => document.removeEventListener('fullscreenchange', updateFullScreen);
  }, []);

  const changeSound = (change: { readonly volume?: number; readonly muted?: boolean }) => {
    if (video.current) Object.assign(video.current, change);
  };
  const onMute = () => changeSound({ muted: !muted });
  /**
   * Moves the focus to this video, so the next keys control it and not the call beside it. The pressed play button can't
   * keep the focus, because it has disappeared. Someone who is typing a message keeps the focus.
   */
  const onPress = () => {
    onToggle();
    if (!isWritingMessage()) focusNear(stage.current);
  };
  const onFullScreen = () => {
    const film: PhoneVideo | null = video.current;
    // iPhones only support full screen for videos, in their own player.
    if (!player.current?.requestFullscreen) return film?.webkitEnterFullscreen?.();
    const change = document.fullscreenElement
      ? document.exitFullscreen()
      : player.current.requestFullscreen();
    if (change) void ignoreFailure(change, 'the user sees that nothing has changed');
  };
  const onNoSource = () => {
    // Pauses the video. Otherwise browsers would keep waiting for another source, as if it were playing.
    video.current?.pause();
    onUnplayable?.();
  };
  return (
    // In full screen, dialogs are shown inside this element too, with the colours of the page.
    <div ref={player} className={styles.frame}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: its keys do the same as its buttons */}
      <div
        ref={stage}
        className={`stage ${styles.video}`}
        data-rests={(hasStarted && !playing) || undefined}
        onKeyDown={playerKeys({ onToggle, onMute, onFullScreen })}
      >
        <video
          ref={video}
          poster={still}
          preload="metadata"
          playsInline
          aria-label={alt}
          {...events}
          onVolumeChange={({ currentTarget }) =>
            setSound({ volume: currentTarget.volume, muted: currentTarget.muted })
          }
          onProgress={({ currentTarget: { buffered: ranges } }) =>
            setBuffered(ranges.length > 0 ? ranges.end(ranges.length - 1) : 0)
          }
          onClick={onPress}
          onDoubleClick={onFullScreen}
        >
          {sources.map(source => (
            <source
              key={source.src}
              {...source}
              onError={source === sources.at(-1) ? onNoSource : undefined}
            />
          ))}
        </video>
        {!playing && <PlayOver label="Play video" onClick={onPress} />}
        {!hasStarted && duration > 0 && <Glass small>{formatClock(duration)}</Glass>}
        <PlayerBar
          playing={playing}
          onToggle={onToggle}
          position={position}
          duration={duration}
          buffered={buffered}
          onSeek={onSeek}
          volume={volume}
          muted={muted}
          onVolume={next => changeSound({ volume: next, muted: next === 0 })}
          onMute={onMute}
          fullScreen={fullScreen}
          onFullScreen={onFullScreen}
        >
          <IconButton
            label="Download"
            aria-busy={busy || undefined}
            disabled={busy}
            onClick={() => run({}, () => downloadMedia(src, name))}
          >
            <Download />
          </IconButton>
        </PlayerBar>
      </div>
    </div>
  );
}
