/*
 * Draws the month around one focused day and reports the day that is clicked. The heading, the
 * weeks and the tab stop all derive from that focused day. Keys go through `getDayForKey` and take
 * the DOM focus along, while the header buttons change the month and leave the focus alone. The
 * chosen value stays with the parent.
 */
import { ChevronLeft, ChevronRight } from 'lucide-react';
import { type KeyboardEvent, useLayoutEffect, useRef, useState } from 'react';
import { IconButton } from '../IconButton.tsx';
import { addMonths, type Day, getDayForKey, getMonthWeeks, isDay, LAST_DAY, toDate } from './days.ts';
import './calendar.css';

/**
 * `toDate` returns midnight in UTC. Formatted in a time zone west of it, each day would get the
 * name of the day before.
 */
const inUtc = { timeZone: 'UTC' } as const;
const monthName = new Intl.DateTimeFormat(undefined, { ...inUtc, month: 'long', year: 'numeric' });
const weekdayName = new Intl.DateTimeFormat(undefined, { ...inUtc, weekday: 'long' });
const shortWeekday = new Intl.DateTimeFormat(undefined, { ...inUtc, weekday: 'short' });
const dayName = new Intl.DateTimeFormat(undefined, { ...inUtc, dateStyle: 'full' });

/**
 * Depending on the browser, the week data is a method, a property or absent, so both are optional.
 */
type Locale = Intl.Locale & {
  getWeekInfo?(): { firstDay: number };
  weekInfo?: { firstDay: number };
};

/**
 * Returns the first day of the week in the user's region, where 0 is Sunday. Returns Monday if the browser doesn't
 * know the region's first day.
 */
function getFirstWeekday(): number {
  const locale: Locale = new Intl.Locale(monthName.resolvedOptions().locale);
  // `firstDay` counts from 1 for Monday to 7 for Sunday. The remainder turns 7 into 0 and leaves
  // the other days unchanged.
  return ((locale.getWeekInfo?.() ?? locale.weekInfo)?.firstDay ?? 1) % 7;
}

type CalendarProps = {
  /** May be empty or not a valid `Day`. */
  value: string;
  today: Day;
  onChoose(day: Day): void;
};

/** Shows one month to choose a day from. Arrow keys move by days, Page Up and Page Down by months. */
export function Calendar({ value, today, onChoose }: CalendarProps) {
  const [weekStart] = useState(getFirstWeekday);
  // Read on the first render only, so a later change of `value` doesn't move an open calendar.
  const [focusedDay, setFocusedDay] = useState<Day>(isDay(value) ? value : today);
  const grid = useRef<HTMLTableElement>(null);
  // Starts as true, so that the focus moves into the grid when the calendar opens.
  const shouldFocus = useRef(true);
  // A key press moves the focus to the new day. The buttons that change the month keep the focus.
  useLayoutEffect(() => {
    // Runs after the new month is in the DOM, so a day that wasn't shown before can be found too.
    if (shouldFocus.current) grid.current?.querySelector<HTMLElement>(`[data-day="${focusedDay}"]`)?.focus();
    shouldFocus.current = false;
  }, [focusedDay]);

  const weeks = getMonthWeeks(focusedDay, weekStart);
  const handleKey = (event: KeyboardEvent) => {
    const next = getDayForKey(event, focusedDay, weekStart);
    if (!next) return;
    event.preventDefault();
    // Stops at the end of the supported range: the day after 9999-12-31 has a longer year and
    // fails the check. The key's default action is already prevented, so the page doesn't scroll
    // either.
    if (!isDay(next)) return;
    shouldFocus.current = true;
    setFocusedDay(next);
  };
  // The day can shrink on the way: from 31 March back to 28 February, then forward to 28 March.
  const changeMonth = (months: number) => () => setFocusedDay(addMonths(focusedDay, months));
  // The `YYYY-MM` prefix. It marks days of neighbouring months as outside and disables the next
  // button in the last supported month.
  const month = focusedDay.slice(0, 7);
  return (
    <div className="calendar">
      <header>
        <b className="heading grow" aria-live="polite">
          {monthName.format(toDate(focusedDay))}
        </b>
        <IconButton label="Previous month" onClick={changeMonth(-1)}>
          <ChevronLeft />
        </IconButton>
        <IconButton label="Next month" disabled={LAST_DAY.startsWith(month)} onClick={changeMonth(1)}>
          <ChevronRight />
        </IconButton>
      </header>
      <table ref={grid} onKeyDown={handleKey}>
        <thead>
          <tr>
            {weeks[0]?.map(day => (
              <th key={day} abbr={weekdayName.format(toDate(day))}>
                {shortWeekday.format(toDate(day)).slice(0, 2)}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {weeks.map(week => (
            <tr key={week[0]}>
              {week.map(day => (
                <td key={day}>
                  <button
                    type="button"
                    data-day={day}
                    className={day.startsWith(month) ? undefined : 'outside'}
                    tabIndex={day === focusedDay ? 0 : -1}
                    aria-label={dayName.format(toDate(day))}
                    aria-pressed={day === value}
                    aria-current={day === today ? 'date' : undefined}
                    disabled={!isDay(day)}
                    onClick={() => onChoose(day)}
                  >
                    {Number(day.slice(-2))}
                  </button>
                </td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  );
}
