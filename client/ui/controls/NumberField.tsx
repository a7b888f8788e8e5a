import { Minus, Plus } from 'lucide-react';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { joinClasses } from '../joinClasses.ts';
import { type FieldTexts, useFieldTexts } from './fieldTexts.tsx';
import { IconButton } from './IconButton.tsx';

type NumberFieldProps = FieldTexts & {
  'aria-label'?: string;
  value: number;
  /** Called only with numbers within the limits. */
  onChange(value: number): void;
  min?: number;
  max?: number;
  step?: number;
  /** Shown after the number, such as "min". */
  unit?: string;
  size?: 'small';
  readOnly?: boolean;
  className?: string;
};

/** A number that can be typed, or changed with buttons and arrow keys. */
export function NumberField(props: NumberFieldProps) {
  const { label, hint, error, value, onChange, min, max, step = 1, unit, size, readOnly, className } = props;
  const texts = useFieldTexts({ label, hint, error });
  // The typed text, which may not be a number yet.
  const [typed, setTyped] = useState<string>();
  const clamp = (newValue: number) => Math.min(max ?? newValue, Math.max(min ?? newValue, newValue));
  const type = (text: string) => {
    setTyped(text);
    const newValue = Number(text);
    if (text && newValue === clamp(newValue)) onChange(newValue);
  };
  /** A number outside the limits stays in the field and prevents the form from being submitted. */
  const finishTyping = () => {
    if (typed && Number(typed) === clamp(Number(typed))) setTyped(undefined);
  };
  const stepBy = (steps: number) => {
    setTyped(undefined);
    // Rounds to ten digits, to hide floating point errors such as 0.1 + 0.2.
    const next = clamp(Number((value + steps * step).toFixed(10)));
    if (next !== value) onChange(next);
  };
  return (
    <div className={className}>
      {texts.above}
      <span className={joinClasses('field number', size)}>
        <Stepper label="Decrease" disabled={readOnly || value === min} onStep={() => stepBy(-1)}>
          <Minus className="icon-small" />
        </Stepper>
        <input
          {...texts.aria}
          aria-label={props['aria-label']}
          type="number"
          required
          inputMode={Number.isInteger(step) && (min ?? -1) >= 0 ? 'numeric' : 'decimal'}
          min={min}
          max={max}
          step={step}
          readOnly={readOnly}
          value={typed ?? value}
          onChange={event => type(event.target.value)}
          onBlur={finishTyping}
          onKeyDown={event => event.key === 'Enter' && finishTyping()}
        />
        {unit && <span>{unit}</span>}
        <Stepper label="Increase" disabled={readOnly || value === max} onStep={() => stepBy(1)}>
          <Plus className="icon-small" />
        </Stepper>
      </span>
      {texts.below}
    </div>
  );
}

const HOLD_MS = 400;
const REPEAT_MS = 70;

type StepperProps = {
  label: string;
  disabled: boolean;
  onStep(): void;
  children: React.ReactNode;
};

/**
 * Changes the number once when pressed, and repeatedly while held. The Tab key skips it, because the arrow keys
 * do the same in the field.
 */
function Stepper({ label, disabled, onStep, children }: StepperProps) {
  const [isHeld, setIsHeld] = useState(false);
  const hasRepeated = useRef(false);
  const repeat = useEffectEvent(() => {
    hasRepeated.current = true;
    onStep();
  });
  const isRepeating = isHeld && !disabled;
  useEffect(() => {
    if (!isRepeating) return;
    let interval: ReturnType<typeof setInterval> | undefined;
    const timeout = setTimeout(() => {
      interval = setInterval(repeat, REPEAT_MS);
    }, HOLD_MS);
    return () => {
      clearTimeout(timeout);
      clearInterval(interval);
    };
  }, [isRepeating]);
  const release = () => setIsHeld(false);
  return (
    <IconButton
      label={label}
      tabIndex={-1}
      disabled={disabled}
      onPointerDown={() => {
        hasRepeated.current = false;
        setIsHeld(true);
      }}
      onPointerUp={release}
      onPointerLeave={release}
      onPointerCancel={release}
      onClick={() => {
        if (!hasRepeated.current) onStep();
        hasRepeated.current = false;
      }}
    >
      {children}
    </IconButton>
  );
}
