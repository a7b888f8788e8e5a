import { Check } from 'lucide-react';
import type { ReactNode } from 'react';

type CheckBoxProps = {
  checked: boolean;
  onChange(checked: boolean): void;
  /** Stands beside the box; pressing it ticks too. */
  label: ReactNode;
  /** Its whole name, where the text beside it says too little by itself. */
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
