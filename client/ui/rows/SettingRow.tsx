import { type ReactNode, useId } from 'react';
import { Switch } from '../controls/Switch.tsx';
import './settingRow.css';

type SettingRowProps = {
  title: ReactNode;
  hint?: ReactNode;
  /** What went wrong when it was last changed. */
  error?: ReactNode;
  /** The control at the end, with a name of its own. On phones it moves below the texts when it is wide. */
  children: ReactNode;
};

/** One line of a settings page. */
export const SettingRow = ({ title, hint, error, children }: SettingRowProps) => (
  <div className="setting">
    <Texts title={title} hint={hint} error={error} />
    <div className="control">{children}</div>
  </div>
);

type SwitchRowProps = Omit<SettingRowProps, 'title' | 'children'> & {
  title: string;
  /** The switch's name, where the title alone says too little. */
  label?: string;
  on: boolean;
  onChange(on: boolean): void;
  disabled?: boolean;
};

/** A setting that is on or off. The whole line works its switch. */
export function SwitchRow({ title, label = title, hint, error, on, onChange, disabled }: SwitchRowProps) {
  const id = useId();
  const hintId = `${id}hint`;
  return (
    <label className="setting" htmlFor={id}>
      <Texts title={title} hint={hint} hintId={hintId} error={error} />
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

const Texts = ({ title, hint, hintId, error }: TextsProps) => (
  <span className="grow">
    <b>{title}</b>
    {hint && <small id={hintId}>{hint}</small>}
    {error && (
      <small className="error" role="alert">
        {error}
      </small>
    )}
  </span>
);
