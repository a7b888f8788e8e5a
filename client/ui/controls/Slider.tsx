import { type ComponentProps, useEffect, useEffectEvent, useRef } from 'react';
import { joinClasses } from '../joinClasses.ts';
import { useScrollPast } from './useScrollPast.ts';

type SliderProps = Omit<ComponentProps<'input'>, 'onChange' | 'type' | 'ref'> & {
  label: string;
  value: number;
  min: number;
  max: number;
  /** Called repeatedly while the slider is dragged. */
  onChange(value: number): void;
  /** Called once when the slider is released, and for each step by keyboard. Save or send the value here. */
  onSettled?(value: number): void;
  /** The value as readable text, such as "14px". Shown after the slider and read out. */
  text?: string;
  /** Values marked with a dot on the track. */
  marks?: readonly number[];
};

export function Slider(props: SliderProps) {
  const { label, value, min, max, onChange, onSettled, text, marks, className, ...rest } = props;
  const input = useRef<HTMLInputElement>(null);
  const handleChange = useEffectEvent(() => input.current && onSettled?.(input.current.valueAsNumber));
  // React's `onChange` is the browser's "input" event, which fires for every pixel.
  useEffect(() => {
    const range = input.current;
    range?.addEventListener('change', handleChange);
    return () => range?.removeEventListener('change', handleChange);
  }, []);
  const scrollPast = useScrollPast(value, onChange);
  const getPosition = (at: number) => `${((at - min) / (max - min)) * 100}%`;
  // The ends of the track don't need dots.
  const visibleMarks = marks?.filter(mark => mark > min && mark < max);
  const slider = (
    <span className={joinClasses('slider', className)} style={{ '--fill': getPosition(value) }}>
      {visibleMarks?.map(mark => (
        <i key={mark} className={mark <= value ? 'past' : undefined} style={{ left: getPosition(mark) }} />
      ))}
      <input
        aria-valuetext={text}
        {...rest}
        ref={input}
        type="range"
        aria-label={label}
        value={value}
        min={min}
        max={max}
        {...scrollPast}
      />
    </span>
  );
  if (text === undefined) return slider;
  return (
    <span className="measured">
      {slider}
      <output>{text}</output>
    </span>
  );
}
