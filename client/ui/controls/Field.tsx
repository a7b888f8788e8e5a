import { type ComponentProps, type ReactNode, useId } from 'react';
import { classes } from '../classes.ts';

interface Texts {
  /** The visible label. A field without one needs an `aria-label`. */
  label?: ReactNode;
  hint?: ReactNode;
  /** What is wrong with the value. It takes the hint's place and is announced at once. */
  error?: ReactNode;
}

interface FieldProps extends Texts, Omit<ComponentProps<'input'>, 'id' | 'size'> {
  size?: 'sm';
  icon?: ReactNode;
  /** A control inside the field, after the text. */
  end?: ReactNode;
}

export function Field({ label, hint, error, size, icon, end, className, ...input }: FieldProps) {
  const texts = useTexts(label, hint, error);
  return (
    <div className={className}>
      {texts.above}
      <label className={classes('field', size)}>
        {icon}
        <input {...texts.aria} {...input} />
        {end}
      </label>
      {texts.below}
    </div>
  );
}

interface TextAreaProps extends Texts, Omit<ComponentProps<'textarea'>, 'id'> {}

export function TextArea({ label, hint, error, className, ...input }: TextAreaProps) {
  const texts = useTexts(label, hint, error);
  return (
    <div className={className}>
      {texts.above}
      <label className="field">
        <textarea {...texts.aria} {...input} />
      </label>
      {texts.below}
    </div>
  );
}

/** The texts around a field, and the attributes that tie them to it. */
function useTexts(label: ReactNode, hint: ReactNode, error: ReactNode) {
  const id = useId();
  const labelId = `${id}label`;
  const belowId = `${id}below`;
  return {
    above: label && (
      <label className="label" id={labelId} htmlFor={id}>
        {label}
      </label>
    ),
    below: error ? (
      <p className="hint err" id={belowId} role="alert">
        {error}
      </p>
    ) : (
      hint && (
        <p className="hint" id={belowId}>
          {hint}
        </p>
      )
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
