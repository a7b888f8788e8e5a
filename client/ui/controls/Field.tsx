import { X } from 'lucide-react';
import type { ComponentProps, MouseEvent, ReactNode } from 'react';
import { classes } from '../classes.ts';
import { countOf, type FieldTexts, useFieldTexts } from './fieldTexts.tsx';
import { IconButton } from './IconButton.tsx';

type FieldProps = FieldTexts &
  Omit<ComponentProps<'input'>, 'id' | 'size'> & {
    size?: 'small';
    icon?: ReactNode;
    /** A control inside the field, after the text. */
    end?: ReactNode;
    /** Puts a cross behind the text while there is any, which leaves the focus in the field. */
    onClear?(): void;
    /** Shows how much of `maxLength` the value takes, before it is full. */
    counted?: boolean;
  };

export function Field({
  label,
  hint,
  error,
  size,
  icon,
  end,
  onClear,
  counted,
  className,
  ...input
}: FieldProps) {
  const texts = useFieldTexts({ label, hint, error }, countOf(input, counted));
  const clear = ({ currentTarget }: MouseEvent) => {
    onClear?.();
    currentTarget.parentElement?.querySelector('input')?.focus();
  };
  return (
    <div className={className}>
      {texts.above}
      <label className={classes('field', size)}>
        {icon}
        <input {...texts.aria} {...input} />
        {onClear && input.value && (
          // The Tab key goes on to what was found. Who has a keyboard deletes the words by that.
          <IconButton label="Clear search" tabIndex={-1} onClick={clear}>
            <X className="icon-small" />
          </IconButton>
        )}
        {end}
      </label>
      {texts.below}
    </div>
  );
}

type TextAreaProps = FieldTexts &
  Omit<ComponentProps<'textarea'>, 'id'> & {
    /** Shows how much of `maxLength` the value takes, before it is full. */
    counted?: boolean;
  };

export function TextArea({ label, hint, error, counted, className, ...input }: TextAreaProps) {
  const texts = useFieldTexts({ label, hint, error }, countOf(input, counted));
  return (
    <div className={className}>
      {texts.above}
      <label className="field">
        {/* Otherwise React writes the text into it at every key, and one could take back only letter by letter. */}
        <textarea {...texts.aria} defaultValue="" {...input} />
      </label>
      {texts.below}
    </div>
  );
}
