import { Pause, Play } from 'lucide-react';
import { formatClock } from './formatClock.ts';
import { type SeekBarProps, SeekInput } from './SeekBar.tsx';
import './player.css';

type VoiceNoteProps = SeekBarProps & {
  /** "Voice message", or the name of the recording. */
  label: string;
  playing: boolean;
  onToggle(): void;
  /** Heights of the bars in the waveform, in pixels. */
  bars: readonly number[];
};

/** A short recording. Its waveform is the seek bar. */
export function VoiceNote({ label, playing, onToggle, bars, position, duration, onSeek }: VoiceNoteProps) {
  const progress = duration > 0 ? position / duration : 0;
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset is for forms
    <div className="voice-note" role="group" aria-label={label}>
      <button
        type="button"
        className="play-voice-note filled"
        aria-label={playing ? 'Pause' : `Play ${label.toLowerCase()}`}
        onClick={onToggle}
      >
        {playing ? <Pause /> : <Play />}
      </button>
      <span className="wave">
        {bars.map((height, bar) => (
          <i
            // biome-ignore lint/suspicious/noArrayIndexKey: bars never move
            key={bar}
            className={(bar + 0.5) / bars.length <= progress ? 'lit' : undefined}
            style={{ height }}
          />
        ))}
        <SeekInput position={position} duration={duration} onSeek={onSeek} />
      </span>
      <span className="clock">{formatClock(playing || position > 0 ? position : duration)}</span>
    </div>
  );
}
