import { useId } from 'react';

type RadioListProps<Value extends string> = {
  /** Accessible name of the group. */
  label: string;
  value: Value | undefined;
  onChange(value: NoInfer<Value>): void;
  choices: readonly (readonly [Value, text: string])[];
};

/** Radio buttons, one below the other, for choices of a few words each. */
export function RadioList<Value extends string>({ label, value, onChange, choices }: RadioListProps<Value>) {
  const name = useId();
  return (
    <fieldset className="radios">
      <legend>{label}</legend>
      {choices.map(([choice, text]) => (
        <label key={choice} className="tick">
          <input type="radio" name={name} checked={choice === value} onChange={() => onChange(choice)} />
          <i className="check one" />
          {text}
        </label>
      ))}
    </fieldset>
  );
}
