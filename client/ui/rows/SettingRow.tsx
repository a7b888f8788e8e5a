import { type ReactNode, useId } from 'react';
import { Switch } from '../controls/Switch.tsx';
import './settingRow.css';

type SettingRowProps = {
  title: ReactNode;
  hint?: ReactNode;
  /** The control at the end, with its own accessible name. On phones, a wide control moves below the texts. */
  children: ReactNode;
};

export const SettingRow = ({ title, hint, children }: SettingRowProps) => (
  <div className="setting">
    <Texts title={title} hint={hint} />
    <div className="control">{children}</div>
  </div>
);

type SwitchRowProps = {
  title: string;
  hint?: ReactNode;
  /** Accessible name of the switch, if the title isn't clear on its own. */
  label?: string;
  on: boolean;
  onChange(on: boolean): void;
  disabled?: boolean;
};

/** A setting that is on or off. Pressing anywhere on the row changes it. */
export function SwitchRow({ title, label = title, hint, on, onChange, disabled }: SwitchRowProps) {
  const id = useId();
  const hintId = `${id}hint`;
  return (
    <label className="setting" htmlFor={id}>
      <Texts title={title} hint={hint} hintId={hintId} />
      <Switch
        id={id}
        label={label}
        aria-describedby={hint ? hintId : undefined}
        on={on}
        onChange={onChange}
        disabled={disabled}
      />
    </label>
  );
}

type TextsProps = Omit<SettingRowProps, 'children'> & { hintId?: string };

const Texts = ({ title, hint, hintId }: TextsProps) => (
  <span className="grow">
    <b>{title}</b>
    {hint && <small id={hintId}>{hint}</small>}
  </span>
);
