import { type ComponentProps, type ReactNode, useId } from 'react';

export type FieldTexts = {
  /** Visible label. A field without one needs an `aria-label`. */
  label?: ReactNode;
  hint?: ReactNode;
  /** Explains what is wrong with the value. Replaces the hint and is read out immediately. */
  error?: ReactNode;
};

/** Returns the texts around a field and the attributes that connect them. `count` is shown opposite the hint. */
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
      // References the label by ID, because the box around the field is a label, too, and may contain a
      // button with its own name.
      'aria-labelledby': label ? labelId : undefined,
      'aria-describedby': error || hint ? belowId : undefined,
      'aria-invalid': error ? true : undefined,
    },
  };
}

/** Fields with at least this limit are for text that is often written elsewhere and pasted. */
const LONG_FIELD = 100;

/**
 * Returns a character count such as "12/64" if `isShown` is true. Long fields also show it when they are full, because
 * browsers cut pasted text silently.
 */
export function getCountText(
  { value, maxLength }: Pick<ComponentProps<'input'>, 'value' | 'maxLength'>,
  isShown = false,
): string | undefined {
  if (typeof value !== 'string' || !maxLength) return undefined;
  const isFull = maxLength >= LONG_FIELD && value.length >= maxLength;
  return isShown || isFull ? `${value.length}/${maxLength}` : undefined;
}
