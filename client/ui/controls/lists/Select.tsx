import { ChevronDown } from 'lucide-react';
import { type KeyboardEvent, useRef, useState } from 'react';
import { joinClasses } from '../../joinClasses.ts';
import { type FieldTexts, useFieldTexts } from '../fieldTexts.tsx';
import { ChoiceList, type Choices } from './ChoiceList.tsx';
import { createTypeAhead, findItemForText } from './typeAhead.ts';

type SelectProps<Value extends string> = Omit<FieldTexts, 'label'> & {
  label?: string;
  /** Accessible name, if there is no visible label or the label isn't clear on its own. */
  'aria-label'?: string;
  tip?: string;
  /** A label inside the field, before the selected choice. For rows with several fields. */
  lead?: string;
  value: Value | undefined;
  onChange(value: NoInfer<Value>): void;
  choices: Choices<Value>;
  placeholder?: string;
  size?: 'small';
  disabled?: boolean;
  className?: string;
};

/** A drop-down list. Use `Segmented` for two to four choices that fit side by side. */
export function Select<Value extends string>(props: SelectProps<Value>) {
  const { label, hint, error, tip, lead, value, onChange, choices, placeholder, size, disabled, className } =
    props;
  const texts = useFieldTexts({ label, hint, error });
  const button = useRef<HTMLButtonElement>(null);
  const [isOpen, setIsOpen] = useState(false);
  const [startAt, setStartAt] = useState<Value>();
  const [getTypedText] = useState(createTypeAhead);
  const all = choices.flatMap(entry => ('group' in entry ? entry.choices : entry));
  const chosen = all.find(choice => choice.value === value);

  const open = (at?: Value) => {
    setStartAt(at);
    setIsOpen(true);
  };
  // Arrow keys open the list, and a letter opens it at the first match. Neither chooses anything.
  const handleKey = (event: KeyboardEvent) => {
    const typed = getTypedText(event.nativeEvent);
    if (!typed && event.key !== 'ArrowDown' && event.key !== 'ArrowUp') return;
    event.preventDefault();
    if (!typed) return open();
    const free = all.filter(choice => !choice.disabled);
    const names = free.map(choice => choice.text);
    const current = free.findIndex(choice => choice.value === value);
    open(free[findItemForText(typed, names, current) ?? -1]?.value);
  };
  return (
    <div className={className}>
      {texts.above}
      <button
        {...texts.aria}
        ref={button}
        type="button"
        className={joinClasses('field select', size)}
        role="combobox"
        aria-label={props['aria-label']}
        aria-labelledby={props['aria-label'] ? undefined : texts.aria['aria-labelledby']}
        aria-haspopup="listbox"
        data-tip={tip}
        aria-expanded={isOpen}
        disabled={disabled}
        onClick={() => (isOpen ? setIsOpen(false) : open())}
        onKeyDown={handleKey}
      >
        {lead && <small>{lead}</small>}
        {chosen?.icon}
        <span className={joinClasses('grow truncate', !chosen && 'dim')}>{chosen?.text ?? placeholder}</span>
        <ChevronDown className="icon-small" />
      </button>
      {texts.below}
      {isOpen && button.current && (
        <ChoiceList
          at={button.current}
          label={label ?? props['aria-label'] ?? ''}
          value={value}
          choices={choices}
          startAt={startAt}
          getTypedText={getTypedText}
          onChoose={onChange}
          onClose={() => setIsOpen(false)}
        />
      )}
    </div>
  );
}
