import { type PointerEvent, useRef } from 'react';
import { useScrollPast } from '../controls/useScrollPast.ts';
import { formatClock } from './formatClock.ts';

export type SeekBarProps = {
  /** All values are in seconds. A duration of 0 means unknown. */
  position: number;
  duration: number;
  buffered?: number;
  onSeek(position: number): void;
};

const percent = (part: number, whole: number) => (whole > 0 ? Math.min(100, (part / whole) * 100) : 0);

/** Shows the position in a recording and how much is loaded. Hovering over the bar shows the time at that point. */
export function SeekBar({ position, duration, buffered = 0, onSeek }: SeekBarProps) {
  const moment = useRef<HTMLSpanElement>(null);
  // Updates the element directly, so that mouse movements don't render anything.
  const showMoment = ({ currentTarget, clientX }: PointerEvent) => {
    if (!moment.current) return;
    const { left, width } = currentTarget.getBoundingClientRect();
    const share = Math.max(0, Math.min(1, (clientX - left) / width));
    moment.current.textContent = formatClock(share * duration);
    moment.current.style.setProperty('--at', `${share * 100}%`);
  };
  return (
    <span
      className="slider seek"
      style={{ '--fill': `${percent(position, duration)}%`, '--loaded': `${percent(buffered, duration)}%` }}
      onPointerMove={showMoment}
    >
      <SeekInput position={position} duration={duration} onSeek={onSeek} />
      {duration > 0 && <span ref={moment} className="moment" aria-hidden="true" />}
    </span>
  );
}

/** The native slider, invisible above the drawn one. */
export function SeekInput({ position, duration, onSeek }: SeekBarProps) {
  const scrollPast = useScrollPast(position, onSeek);
  return (
    <input
      type="range"
      aria-label="Seek"
      aria-valuetext={`${formatClock(position)} of ${formatClock(duration)}`}
      min={0}
      max={duration}
      step="any"
      value={position}
      {...scrollPast}
    />
  );
}
