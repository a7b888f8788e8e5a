/*
 * Joins a native date input with a calendar in a popover. Typing and choosing both end in the same
 * `onChange`, and the parent holds the value. The component keeps only the open state and a ref to
 * the button, which leads it to the element that the popover is placed at.
 */
import { CalendarDays } from 'lucide-react';
import { useRef, useState } from 'react';
import { Popover } from '../../layers/Popover.tsx';
import { Field } from '../Field.tsx';
import type { FieldTexts } from '../fieldTexts.tsx';
import { IconButton } from '../IconButton.tsx';
import { Calendar } from './Calendar.tsx';
import { type Day, LAST_DAY } from './days.ts';

type DateFieldProps = Omit<FieldTexts, 'label'> & {
  label: string;
  /** Empty while the date is incomplete. */
  value: string;
  onChange(value: string): void;
  today: Day;
  size?: 'small';
  readOnly?: boolean;
  className?: string;
};

/** A local date as `YYYY-MM-DD`. Can be typed or chosen from a calendar. Phones use their own calendar. */
export function DateField({ value, onChange, today, ...rest }: DateFieldProps) {
  const button = useRef<HTMLButtonElement>(null);
  const [isOpen, setIsOpen] = useState(false);
  // The ref is empty during the first render, so this is undefined until a later one. Opening the
  // calendar causes such a render, and by then the button is mounted.
  const field = button.current?.closest('.field');
  const close = () => setIsOpen(false);
  return (
    <>
      <Field
        {...rest}
        type="date"
        max={LAST_DAY}
        value={value}
        onChange={event => onChange(event.target.value)}
        end={
          <IconButton
            ref={button}
            label="Open calendar"
            aria-haspopup="dialog"
            aria-expanded={isOpen}
            disabled={rest.readOnly}
            onClick={() => setIsOpen(!isOpen)}
          >
            <CalendarDays className="icon-small" />
          </IconButton>
        }
      />
      {isOpen && field && (
        <Popover at={field} label={rest.label} onClose={close}>
          <Calendar
            value={value}
            today={today}
            onChoose={day => {
              // The calendar only reports the day, so closing the popover is done here.
              onChange(day);
              close();
            }}
          />
        </Popover>
      )}
    </>
  );
}
