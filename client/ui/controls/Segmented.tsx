import type { KeyboardEvent, ReactNode } from 'react';
import { joinClasses } from '../joinClasses.ts';
import { moveRadioFocus } from './moveRadioFocus.ts';

type SegmentedProps<Value extends string> = {
  /** Accessible name of the group. */
  label: string;
  value: Value;
  onChange(value: NoInfer<Value>): void;
  /** Two to four choices: value, content, and an accessible name if the content isn't clear on its own. */
  choices: readonly (readonly [Value, ReactNode, name?: string])[];
  className?: string;
};

/** Radio buttons side by side in one bar. */
export function Segmented<Value extends string>({
  label,
  value,
  onChange,
  choices,
  className,
}: SegmentedProps<Value>) {
  const tabStop = Math.max(
    choices.findIndex(([choice]) => choice === value),
    0,
  );
  const handleKey = (event: KeyboardEvent<HTMLElement>) => {
    const [choice] = choices[moveRadioFocus(event) ?? -1] ?? [];
    if (choice !== undefined) onChange(choice);
  };
  return (
    <div
      role="radiogroup"
      aria-label={label}
      className={joinClasses('segmented', className)}
      onKeyDown={handleKey}
    >
      {choices.map(([choice, text, name], index) => (
        // biome-ignore lint/a11y/useSemanticElements: a native radio button can't be styled as part of the bar
        <button
          key={choice}
          type="button"
          role="radio"
          aria-label={name}
          aria-checked={choice === value}
          tabIndex={index === tabStop ? 0 : -1}
          onClick={() => onChange(choice)}
        >
          {text}
        </button>
      ))}
    </div>
  );
}
