import type { ReactNode } from 'react';
import { classes } from '../classes.ts';

type SegmentedProps<Value extends string> = {
  /** What is being chosen. */
  label: string;
  value: Value;
  onChange(value: NoInfer<Value>): void;
  /** Two to four choices, each with what it says, and its name where that is not the same. */
  choices: readonly (readonly [Value, ReactNode, name?: string])[];
  className?: string;
};

/** Exclusive choices in one bar. */
export function Segmented<Value extends string>({
  label,
  value,
  onChange,
  choices,
  className,
}: SegmentedProps<Value>) {
  return (
    <fieldset className={classes('segmented', className)} aria-label={label}>
      {choices.map(([choice, text, name]) => (
        <button
          key={choice}
          type="button"
          aria-label={name}
          aria-pressed={choice === value}
          onClick={() => onChange(choice)}
        >
          {text}
        </button>
      ))}
    </fieldset>
  );
}
