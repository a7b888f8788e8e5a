import type { ComponentProps } from 'react';
import { classes } from '../classes.ts';

interface SliderProps extends Omit<ComponentProps<'input'>, 'onChange' | 'type'> {
  label: string;
  value: number;
  min: number;
  max: number;
  onChange(value: number): void;
}

export function Slider({ label, value, min, max, onChange, className, ...rest }: SliderProps) {
  const fill = `${((value - min) / (max - min)) * 100}%`;
  return (
    <span className={classes('slider', className)} style={{ '--fill': fill }}>
      <input
        {...rest}
        type="range"
        aria-label={label}
        value={value}
        min={min}
        max={max}
        onChange={event => onChange(event.target.valueAsNumber)}
      />
    </span>
  );
}
