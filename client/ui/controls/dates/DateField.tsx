import { CalendarDays, Clock } from 'lucide-react';
import { type ReactNode, useRef, useState } from 'react';
import { Popover } from '../../layers/Popover.tsx';
import { Field } from '../Field.tsx';
import type { FieldTexts } from '../fieldTexts.tsx';
import { IconButton } from '../IconButton.tsx';
import { ChoiceList } from '../lists/ChoiceList.tsx';
import { Calendar } from './Calendar.tsx';
import { type Day, LAST_DAY } from './days.ts';

type DateTimeProps = Omit<FieldTexts, 'label'> & {
  label: string;
  /** Empty while the field is empty or only half filled in. */
  value: string;
  onChange(value: string): void;
  size?: 'small';
  readOnly?: boolean;
  required?: boolean;
  className?: string;
};

type DateFieldProps = DateTimeProps & {
  min?: Day;
  max?: Day;
  /** Today's date, if the caller has a better source than the device's clock. */
  today?: Day;
};

/** A local date as `YYYY-MM-DD`. Can be typed or chosen from a calendar. Phones use their own calendar. */
export function DateField({ value, onChange, max = LAST_DAY, today, ...rest }: DateFieldProps) {
  return (
    <DateTimeField
      {...rest}
      max={max}
      type="date"
      value={value}
      onChange={onChange}
      icon={<CalendarDays className="icon-small" />}
      openLabel="Open calendar"
      renderList={(field, close) => (
        <Popover at={field} label={rest.label} onClose={close}>
          <Calendar
            takesFocus
            value={value}
            min={rest.min}
            max={max}
            today={today}
            onChoose={day => {
              onChange(day);
              close();
            }}
          />
        </Popover>
      )}
    />
  );
}

type TimeFieldProps = DateTimeProps & {
  /** Minutes between the times in the list. Any other time can be typed. */
  every?: number;
};

/** A time of day as `HH:MM`. */
export function TimeField({ value, onChange, every = 30, ...rest }: TimeFieldProps) {
  return (
    <DateTimeField
      {...rest}
      type="time"
      value={value}
      onChange={onChange}
      icon={<Clock className="icon-small" />}
      openLabel="Show times"
      renderList={(field, close) => (
        <ChoiceList
          at={field}
          label={rest.label}
          value={value}
          startAt={getNearestTime(value, every)}
          choices={getTimesOfDay(every)}
          onChoose={onChange}
          onClose={close}
        />
      )}
    />
  );
}

const clock = new Intl.DateTimeFormat(undefined, { timeZone: 'UTC', hour: 'numeric', minute: '2-digit' });

const DAY_MINUTES = 24 * 60;

const formatTime = (minutes: number) => new Date(minutes * 60_000).toISOString().slice(11, 16);

const getTimesOfDay = (every: number) =>
  Array.from({ length: Math.ceil(DAY_MINUTES / every) }, (_, index) => ({
    value: formatTime(index * every),
    text: clock.format(index * every * 60_000),
  }));

/** Returns the listed time at or before the given one, where the list opens. An empty field starts in the evening. */
const getNearestTime = (time: string, every: number): string => {
  const [hours = 19, minutes = 0] = time ? time.split(':').map(Number) : [];
  return formatTime(Math.floor((hours * 60 + minutes) / every) * every);
};

type DateTimeFieldProps = DateFieldProps & {
  type: 'date' | 'time';
  icon: ReactNode;
  /** Label of the button that opens the list. */
  openLabel: string;
  renderList(field: HTMLElement, close: () => void): ReactNode;
};

function DateTimeField({ type, icon, openLabel, renderList, value, onChange, ...rest }: DateTimeFieldProps) {
  const button = useRef<HTMLButtonElement>(null);
  const [isOpen, setIsOpen] = useState(false);
  const field = button.current?.closest<HTMLElement>('.field');
  return (
    <>
      <Field
        {...rest}
        type={type}
        value={value}
        onChange={event => onChange(event.target.value)}
        end={
          <IconButton
            ref={button}
            label={openLabel}
            aria-haspopup={type === 'date' ? 'dialog' : 'listbox'}
            aria-expanded={isOpen}
            disabled={rest.readOnly}
            onClick={() => setIsOpen(!isOpen)}
          >
            {icon}
          </IconButton>
        }
      />
      {isOpen && field && renderList(field, () => setIsOpen(false))}
    </>
  );
}
