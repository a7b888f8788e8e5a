import { X } from 'lucide-react';
import type { ComponentProps, MouseEvent, ReactNode } from 'react';
import { joinClasses } from '../joinClasses.ts';
import { type FieldTexts, getCountText, useFieldTexts } from './fieldTexts.tsx';
import { IconButton } from './IconButton.tsx';

type FieldProps = FieldTexts &
  Omit<ComponentProps<'input'>, 'id' | 'size'> & {
    size?: 'small';
    icon?: ReactNode;
    /** A control at the end of the field, after the text. */
    end?: ReactNode;
    /** Adds a button that clears the text and returns the focus to the field. */
    onClear?(): void;
    /** Always shows the character count, not only when the limit is reached. */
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
  const texts = useFieldTexts({ label, hint, error }, getCountText(input, counted));
  const clear = ({ currentTarget }: MouseEvent) => {
    onClear?.();
    currentTarget.parentElement?.querySelector('input')?.focus();
  };
  return (
    <div className={className}>
      {texts.above}
      <label className={joinClasses('field', size)}>
        {icon}
        <input {...texts.aria} {...input} />
        {onClear && input.value && (
          // Tab skips this button and moves on to the results. Keyboard users can delete the text instead.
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
    /** Always shows the character count, not only when the limit is reached. */
    counted?: boolean;
  };

export function TextArea({ label, hint, error, counted, className, ...input }: TextAreaProps) {
  const texts = useFieldTexts({ label, hint, error }, getCountText(input, counted));
  return (
    <div className={className}>
      {texts.above}
      <label className="field">
        {/* Without `defaultValue`, React rewrites the text on every key press, and undo removes one letter at a time. */}
        <textarea {...texts.aria} defaultValue="" {...input} />
      </label>
      {texts.below}
    </div>
  );
}
