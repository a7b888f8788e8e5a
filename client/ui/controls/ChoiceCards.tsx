import { Check } from 'lucide-react';
import { type ReactNode, useId } from 'react';
import './choiceCards.css';

type CardTexts = {
  title: string;
  hint?: ReactNode;
  /** An icon or an emoji. */
  icon?: ReactNode;
};

type RadioCardsProps<Value extends string> = {
  /** Names the group of choices. */
  label: string;
  value: Value | undefined;
  onChange(value: NoInfer<Value>): void;
  choices: readonly (CardTexts & { value: Value; disabled?: boolean })[];
};

/** Radio buttons as cards, for choices that need a sentence each. */
export function RadioCards<Value extends string>({
  label,
  value,
  onChange,
  choices,
}: RadioCardsProps<Value>) {
  const name = useId();
  return (
    <fieldset className="choice-cards" aria-label={label}>
      {choices.map(choice => (
        <label key={choice.value}>
          <input
            type="radio"
            name={name}
            checked={choice.value === value}
            disabled={choice.disabled}
            onChange={() => onChange(choice.value)}
          />
          <Face {...choice} />
          <i className="radio" />
        </label>
      ))}
    </fieldset>
  );
}

type CheckCardProps = CardTexts & {
  checked: boolean;
  onChange(checked: boolean): void;
  disabled?: boolean;
};

/** A check box as a card, for an option that needs a sentence. */
export function CheckCard({ checked, onChange, disabled, ...texts }: CheckCardProps) {
  return (
    <div className="choice-cards">
      <label>
        <input
          type="checkbox"
          checked={checked}
          disabled={disabled}
          onChange={event => onChange(event.target.checked)}
        />
        <Face {...texts} />
        <span className="check">
          <Check className="icon-small" />
        </span>
      </label>
    </div>
  );
}

const Face = ({ title, hint, icon }: CardTexts) => (
  <>
    {icon && (
      <span className="glyph" aria-hidden="true">
        {icon}
      </span>
    )}
    <span className="grow">
      <b>{title}</b>
      {hint && <small>{hint}</small>}
    </span>
  </>
);
