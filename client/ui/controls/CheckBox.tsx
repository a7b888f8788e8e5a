import { Check } from 'lucide-react';
import type { ReactNode } from 'react';

type CheckBoxProps = {
  checked: boolean;
  onChange(checked: boolean): void;
  label: ReactNode;
  /** Full accessible name, if the visible label isn't clear on its own. */
  'aria-label'?: string;
  disabled?: boolean;
};

export function CheckBox({ checked, onChange, label, ...rest }: CheckBoxProps) {
  return (
    <label className="tick">
      <input {...rest} type="checkbox" checked={checked} onChange={event => onChange(event.target.checked)} />
      <span className="check">
        <Check className="icon-small" />
      </span>
      {label}
    </label>
  );
}
