import { type PointerEvent, useRef } from 'react';
import { useScrollPast } from '../controls/useScrollPast.ts';
import { formatClock } from './formatClock.ts';

export type SeekBarProps = {
  /** All in seconds. A duration of 0 is one that is not known. */
  position: number;
  duration: number;
  /** How far it has been loaded. */
  buffered?: number;
  onSeek(position: number): void;
};

const percent = (part: number, whole: number) => (whole > 0 ? Math.min(100, (part / whole) * 100) : 0);

/** Where a recording is, and how far it is loaded. The mouse is told which moment it points at. */
export function SeekBar({ position, duration, buffered = 0, onSeek }: SeekBarProps) {
  const moment = useRef<HTMLSpanElement>(null);
  // Written to the element, so that moving the mouse renders nothing.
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

/** The real slider, which lies unseen over its picture. */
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
