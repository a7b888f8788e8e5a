import { type ComponentProps, type ReactNode, useId } from 'react';

export type FieldTexts = {
  /** The visible label. A field without one needs an `aria-label`. */
  label?: ReactNode;
  hint?: ReactNode;
  /** What is wrong with the value. It takes the hint's place and is announced at once. */
  error?: ReactNode;
};

/** The texts around a field, and the attributes that tie them to it. `count` stands opposite the hint. */
export function useFieldTexts({ label, hint, error }: FieldTexts, count?: string) {
  const id = useId();
  const labelId = `${id}label`;
  const belowId = `${id}below`;
  const text = error ? (
    <p className="hint error" id={belowId} role="alert">
      {error}
    </p>
  ) : (
    hint && (
      <p className="hint" id={belowId}>
        {hint}
      </p>
    )
  );
  return {
    above: label && (
      <label className="label" id={labelId} htmlFor={id}>
        {label}
      </label>
    ),
    below: count ? (
      <div className="counted">
        {text}
        <span className="hint">{count}</span>
      </div>
    ) : (
      text
    ),
    aria: {
      id,
      // By id, because the box around the field is a label too and may hold a button with a name of its own.
      'aria-labelledby': label ? labelId : undefined,
      'aria-describedby': error || hint ? belowId : undefined,
      'aria-invalid': error ? true : undefined,
    },
  };
}

/** From this limit on, texts are pasted that were written elsewhere. */
const LONG = 100;

/** "12/64", of a text field that has both a value and a limit. Long ones show it once they are full: browsers cut in silence. */
export function countOf(
  { value, maxLength }: Pick<ComponentProps<'input'>, 'value' | 'maxLength'>,
  isShown = false,
): string | undefined {
  if (typeof value !== 'string' || !maxLength) return undefined;
  const isFull = maxLength >= LONG && value.length >= maxLength;
  return isShown || isFull ? `${value.length}/${maxLength}` : undefined;
}
