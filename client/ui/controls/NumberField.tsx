import { Minus, Plus } from 'lucide-react';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { classes } from '../classes.ts';
import { type FieldTexts, useFieldTexts } from './fieldTexts.tsx';
import { IconButton } from './IconButton.tsx';

type NumberFieldProps = FieldTexts & {
  'aria-label'?: string;
  value: number;
  /** Called with numbers within the limits only. */
  onChange(value: number): void;
  min?: number;
  max?: number;
  step?: number;
  /** Stands behind the number, such as "min". */
  unit?: string;
  size?: 'small';
  readOnly?: boolean;
  className?: string;
};

/** A number to type, or to step by the buttons and the arrow keys. */
export function NumberField(props: NumberFieldProps) {
  const { label, hint, error, value, onChange, min, max, step = 1, unit, size, readOnly, className } = props;
  const texts = useFieldTexts({ label, hint, error });
  // What is being typed need not be a number yet.
  const [typed, setTyped] = useState<string>();
  const within = (wanted: number) => Math.min(max ?? wanted, Math.max(min ?? wanted, wanted));
  const type = (text: string) => {
    setTyped(text);
    const wanted = Number(text);
    if (text && wanted === within(wanted)) onChange(wanted);
  };
  /** What is out of the limits stays there, and keeps the form from being sent. */
  const settle = () => {
    if (typed && Number(typed) === within(Number(typed))) setTyped(undefined);
  };
  const stepBy = (steps: number) => {
    setTyped(undefined);
    // Ten digits, or 0.1 + 0.2 would show where it ends.
    const next = within(Number((value + steps * step).toFixed(10)));
    if (next !== value) onChange(next);
  };
  return (
    <div className={className}>
      {texts.above}
      <span className={classes('field number', size)}>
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
          onBlur={settle}
          onKeyDown={event => event.key === 'Enter' && settle()}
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

/** Steps once when pressed, and on and on while held. The Tab key passes it by: in the field the arrows do the same. */
function Stepper({ label, disabled, onStep, children }: StepperProps) {
  const [isHeld, setIsHeld] = useState(false);
  const hasRepeated = useRef(false);
  const repeat = useEffectEvent(() => {
    hasRepeated.current = true;
    onStep();
  });
  const runs = isHeld && !disabled;
  useEffect(() => {
    if (!runs) return;
    let ticks: ReturnType<typeof setInterval> | undefined;
    const wait = setTimeout(() => {
      ticks = setInterval(repeat, REPEAT_MS);
    }, HOLD_MS);
    return () => {
      clearTimeout(wait);
      clearInterval(ticks);
    };
  }, [runs]);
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
