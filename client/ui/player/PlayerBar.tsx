/*
 * Draws the control bar of a player and the separate large play button. The bar keeps no playback
 * state: it shows what the props say and reports presses and slider changes through callbacks, so
 * nothing changes on screen until the parent passes new props. The same position and duration feed
 * the seek bar and the clock.
 */
import { Maximize, Minimize, Pause, Play, Volume2, VolumeX } from 'lucide-react';
import { type ReactNode, useRef } from 'react';
import { IconButton } from '../controls/IconButton.tsx';
import { Slider } from '../controls/Slider.tsx';
import { useFocusHandover } from '../layers/focus/focusNear.ts';
import { formatClock } from './formatClock.ts';
import { SeekBar, type SeekBarProps } from './SeekBar.tsx';
import '../glass/glass.css';
import './player.css';

type PlayerBarProps = SeekBarProps & {
  playing: boolean;
  onToggle(): void;
  /** From 0 to 1. */
  volume: number;
  muted: boolean;
  onVolume(volume: number): void;
  onMute(): void;
  fullScreen?: boolean;
  /**
   * Without this callback, the full screen button is not rendered, whatever `fullScreen` says.
   */
  onFullScreen?(): void;
  /** More controls, such as a download button. */
  children?: ReactNode;
};

export function PlayerBar(props: PlayerBarProps) {
  const { playing, onToggle, position, duration, buffered, onSeek, volume, muted, onVolume, onMute } = props;
  const { fullScreen, onFullScreen, children } = props;
  // The crossed-out icon also appears at volume 0, while the button's label depends on `muted`
  // alone. Muting shows the slider at 0 but leaves `volume` as it is, so a volume of 0.6 reappears
  // on the slider after unmuting.
  const isSilent = muted || volume === 0;
  return (
    <div className="glass player">
      <SeekBar position={position} duration={duration} buffered={buffered} onSeek={onSeek} />
      <IconButton label={playing ? 'Pause' : 'Play'} className="filled" onClick={onToggle}>
        {playing ? <Pause /> : <Play />}
      </IconButton>
      <IconButton label={muted ? 'Unmute' : 'Mute'} onClick={onMute}>
        {isSilent ? <VolumeX /> : <Volume2 />}
      </IconButton>
      <Slider label="Volume" value={muted ? 0 : volume} min={0} max={1} step={0.05} onChange={onVolume} />
      <span className="clock">
        {formatClock(position)} / {formatClock(duration)}
      </span>
      <span className="grow" />
      {children}
      {onFullScreen && (
        <IconButton label="Fullscreen" onClick={onFullScreen}>
          {fullScreen ? <Minimize /> : <Maximize />}
        </IconButton>
      )}
    </div>
  );
}

/** The large play button over a paused video. */
export function PlayOver({ label, onClick }: { label: string; onClick(): void }) {
  const button = useRef<HTMLButtonElement>(null);
  // The button disappears when the video plays. The player then gets the focus, so the same key pauses the video.
  useFocusHandover(button);
  return (
    <button ref={button} type="button" className="glass playover filled" aria-label={label} onClick={onClick}>
      <Play />
    </button>
  );
}
