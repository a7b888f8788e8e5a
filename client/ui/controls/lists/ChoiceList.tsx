import { Check } from 'lucide-react';
import { Fragment, type ReactNode, useState } from 'react';
import { Floating } from '../../layers/Floating.tsx';
import { getItemForKey } from '../../layers/focus/menuKeys.ts';
import { RowItem } from '../../rows/RowItem.tsx';
import { SectionLabel } from '../../rows/SectionLabel.tsx';
import { createTypeAhead, findItemForText } from './typeAhead.ts';

export type Choice<Value extends string> = {
  value: Value;
  /** Shown in the list and matched when the user types. */
  text: string;
  icon?: ReactNode;
  /** A short note at the end of the row. */
  hint?: string;
  disabled?: boolean;
};

type ChoiceGroup<Value extends string> = {
  group: string;
  choices: readonly Choice<Value>[];
};

export type Choices<Value extends string> = readonly (Choice<Value> | ChoiceGroup<Value>)[];

type ChoiceListProps<Value extends string> = {
  /** The field that opened the list. */
  at: HTMLElement;
  label: string;
  value: Value | undefined;
  choices: Choices<Value>;
  /** Row that is focused when the list opens. Defaults to the selected one. */
  startAt?: Value;
  /** Pass this if a letter opened the list, so that the next letters continue the same word. */
  getTypedText?: ReturnType<typeof createTypeAhead>;
  onChoose(value: Value): void;
  onClose(): void;
};

const ROWS = '[role="option"]:not(:disabled)';

/** Space between the list and its field, plus space between the list and the edge of the window. */
const MARGINS = 16;

/** Returns the available height above or below the field, whichever is larger. */
function getLargerSpace(field: HTMLElement): number {
  const { top, bottom } = field.getBoundingClientRect();
  return Math.max(top, document.documentElement.offsetHeight - bottom) - MARGINS;
}

/** The open list of a `Select`. On phones, a sheet at the bottom of the screen. */
export function ChoiceList<Value extends string>(props: ChoiceListProps<Value>) {
  const { at, label, value, choices, startAt = value, onChoose, onClose } = props;
  const [getTypedText] = useState(() => props.getTypedText ?? createTypeAhead());
  const handleKey = (event: KeyboardEvent, panel: HTMLElement) => {
    const rows = [...panel.querySelectorAll<HTMLElement>(ROWS)];
    const names = rows.map(row => row.textContent);
    const current = rows.findIndex(row => row.matches(':focus'));
    const typed = getTypedText(event);
    const next = typed ? findItemForText(typed, names, current) : getItemForKey(event.key, names, current);
    if (event.key === 'Tab') onClose();
    else if (next === undefined && !typed) return;
    event.preventDefault();
    if (next !== undefined) rows[next]?.focus();
  };
  const row = ({ value: rowValue, text, icon, hint, disabled }: Choice<Value>) => (
    <RowItem
      key={rowValue}
      role="option"
      tabIndex={-1}
      aria-selected={rowValue === value}
      data-first={rowValue === startAt || undefined}
      disabled={disabled}
      icon={icon}
      end={
        <>
          {hint && <small>{hint}</small>}
          {rowValue === value && <Check />}
        </>
      }
      onClick={() => {
        onClose();
        if (rowValue !== value) onChoose(rowValue);
      }}
    >
      {text}
    </RowItem>
  );
  return (
    <Floating
      at={at}
      placement={{ gap: 6, align: 'start', side: 'below' }}
      onClose={onClose}
      onKey={handleKey}
      focusFirst={`${ROWS}[data-first]`}
      className="menu choices"
      role="listbox"
      aria-label={label}
      style={{ '--field-width': `${at.offsetWidth}px`, '--room': `${getLargerSpace(at)}px` }}
    >
      {choices.map(entry =>
        'group' in entry ? (
          <Fragment key={`group ${entry.group}`}>
            <SectionLabel>{entry.group}</SectionLabel>
            {entry.choices.map(row)}
          </Fragment>
        ) : (
          row(entry)
        ),
      )}
    </Floating>
  );
}
