/*
 * Renders a group of radio inputs as cards, controlled by the caller: `value` decides which card
 * is checked, and choosing one only reports it through `onChange`.
 */
import { type ReactNode, useId } from 'react';
import './choiceCards.css';

type Choice<Value extends string> = {
  value: Value;
  title: string;
  hint: string;
  icon: ReactNode;
};

type RadioCardsProps<Value extends string> = {
  /** Accessible name of the group. */
  label: string;
  /**
   * No card is checked while this is undefined.
   */
  value: Value | undefined;
  /**
   * `NoInfer` keeps the callback from widening `Value`, which is inferred from the other props.
   */
  onChange(value: NoInfer<Value>): void;
  choices: readonly Choice<Value>[];
};

/** Radio buttons as cards, for choices that need a sentence each. */
export function RadioCards<Value extends string>({
  label,
  value,
  onChange,
  choices,
}: RadioCardsProps<Value>) {
  // Inputs with the same name exclude each other, so each group needs its own.
  const name = useId();
  return (
    <fieldset className="choice-cards" aria-label={label}>
      {choices.map(({ value: choice, title, hint, icon }) => (
        <label key={choice}>
          <input type="radio" name={name} checked={choice === value} onChange={() => onChange(choice)} />
          <span className="glyph" aria-hidden="true">
            {icon}
          </span>
          <span className="grow">
            <b>{title}</b>
            <small>{hint}</small>
          </span>
          <i className="radio" />
        </label>
      ))}
    </fieldset>
  );
}
