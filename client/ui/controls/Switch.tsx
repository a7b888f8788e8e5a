/*
 * Draws an on/off switch as a button without state of its own: a click reports the opposite of
 * `on` to the parent.
 */
import type { ComponentProps } from 'react';

type SwitchProps = Omit<ComponentProps<'button'>, 'onChange' | 'role'> & {
  on: boolean;
  onChange(on: boolean): void;
  label: string;
};

export function Switch({ on, onChange, label, ...rest }: SwitchProps) {
  return (
    <button
      type="button"
      {...rest}
      className="switch"
      role="switch"
      aria-checked={on}
      aria-label={label}
      onClick={() => onChange(!on)}
    />
  );
}
