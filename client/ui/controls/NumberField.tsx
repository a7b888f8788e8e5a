import { Minus, Plus } from 'lucide-react';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useFieldTexts } from './fieldTexts.tsx';
import { IconButton } from './IconButton.tsx';

type NumberFieldProps = {
  label: string;
  value: number;
  /** Called only with numbers within the limits. */
  onChange(value: number): void;
  min: number;
  max: number;
  readOnly?: boolean;
};

/** A whole number that can be typed, or changed with buttons and arrow keys. */
export function NumberField({ label, value, onChange, min, max, readOnly }: NumberFieldProps) {
  const texts = useFieldTexts({ label });
  // The typed text, which may not be a number yet.
  const [typed, setTyped] = useState<string>();
  const clamp = (newValue: number) => Math.min(max, Math.max(min, newValue));
  const type = (text: string) => {
    setTyped(text);
    const newValue = Number(text);
    if (text && newValue === clamp(newValue)) onChange(newValue);
  };
  /** A number outside the limits stays in the field and prevents the form from being submitted. */
  const finishTyping = () => {
    if (typed && Number(typed) === clamp(Number(typed))) setTyped(undefined);
  };
  const stepBy = (step: number) => {
    setTyped(undefined);
    const next = clamp(value + step);
    if (next !== value) onChange(next);
  };
  return (
    <div>
      {texts.above}
      <span className="field number">
        <Stepper label="Decrease" disabled={readOnly || value === min} onStep={() => stepBy(-1)}>
          <Minus className="icon-small" />
        </Stepper>
        <input
          {...texts.aria}
          type="number"
          required
          inputMode="numeric"
          min={min}
          max={max}
          readOnly={readOnly}
          value={typed ?? value}
          onChange={event => type(event.target.value)}
          onBlur={finishTyping}
          onKeyDown={event => event.key === 'Enter' && finishTyping()}
        />
        <Stepper label="Increase" disabled={readOnly || value === max} onStep={() => stepBy(1)}>
          <Plus className="icon-small" />
        </Stepper>
      </span>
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
