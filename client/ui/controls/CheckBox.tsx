import { Check } from 'lucide-react';
import type { ReactNode } from 'react';

interface CheckBoxProps {
  checked: boolean;
  onChange(checked: boolean): void;
  disabled?: boolean;
  /** What is ticked; pressing it ticks too. */
  children: ReactNode;
}

export function CheckBox({ checked, onChange, disabled, children }: CheckBoxProps) {
  return (
    <label className="tick">
      <input
        type="checkbox"
        checked={checked}
        disabled={disabled}
        onChange={event => onChange(event.target.checked)}
      />
      <span className="check">
        <Check className="s" />
      </span>
      {children}
    </label>
  );
}
