import { Check } from 'lucide-react';

interface CheckBoxProps {
  checked: boolean;
  onChange(checked: boolean): void;
  /** Stands beside the box; pressing it ticks too. */
  label: string;
  disabled?: boolean;
}

export function CheckBox({ checked, onChange, label, disabled }: CheckBoxProps) {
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
      {label}
    </label>
  );
}
