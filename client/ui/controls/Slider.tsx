import type { ComponentProps } from 'react';
import { joinClasses } from '../joinClasses.ts';
import { useScrollPast } from './useScrollPast.ts';

type SliderProps = Omit<ComponentProps<'input'>, 'onChange' | 'type'> & {
  label: string;
  value: number;
  min: number;
  max: number;
  /** Called repeatedly while the slider is dragged. */
  onChange(value: number): void;
  /** The value as readable text, such as "14px". Shown after the slider and read out. */
  text?: string;
};

export function Slider({ label, value, min, max, onChange, text, className, ...rest }: SliderProps) {
  const scrollPast = useScrollPast(value, onChange);
  const slider = (
    <span
      className={joinClasses('slider', className)}
      style={{ '--fill': `${((value - min) / (max - min)) * 100}%` }}
    >
      <input
        aria-valuetext={text}
        {...rest}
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
