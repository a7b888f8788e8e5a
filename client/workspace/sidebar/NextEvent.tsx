/*
 * Shows one event as a row with a day tile, a name and a time, and opens the events dialog on a
 * click. Resting the mouse on the row opens EventHoverCard with that event and the whole list, but
 * only if there is an event. Loading, failure and an empty list use the same row and differ only
 * in its text.
 */
import { CalendarDays } from 'lucide-react';
import { useRef } from 'react';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { openDialog } from '#core/navigation/screens.ts';
import { events, useEvents } from '#core/servers/events.ts';
import { createDateFormat } from '#core/text/format.ts';
import { getServerTime } from '#core/time/serverTime.ts';
import { Tag } from '#ui/marks/Tag.tsx';
import { useMouseRest } from '../useMouseRest.ts';
import styles from './nextEvent.module.css';

const EventHoverCard = lazyComponent(() => import('#events/EventHoverCard.tsx'));

const weekday = new Intl.DateTimeFormat(undefined, { weekday: 'short' });
const dayAndTime = createDateFormat({
  weekday: 'short',
  month: 'short',
  day: 'numeric',
  hour: 'numeric',
  minute: '2-digit',
});

/** The current or next event of the server. Always visible and always the same height, so that the channels don't move. */
export function NextEvent() {
  const { data, error } = events.store();
  const planned = useEvents();
  // An active event wins wherever it stands in the list. Otherwise the first entry is taken, so
  // the choice of the next event relies on the order of the list. An empty list gives undefined.
  const event = planned.find(({ status }) => status === 'Active') ?? planned[0];
  const start = event && new Date(event.startTime);
  const isLive = event?.status === 'Active';
  // An event that has started shows today's date, because it may have been started early.
  const day = isLive ? new Date(getServerTime()) : start;
  // A failure shows its own text. Without data or an error, the list is still loading, and the
  // non-breaking space keeps the line from collapsing.
  const none = error || (data ? 'Plan something together' : '\u00a0');
  // Undefined if there is no event, so that the markup falls back to the text in none.
  const when = isLive ? 'Happening now' : start && dayAndTime(start);
  const button = useRef<HTMLButtonElement>(null);
  const rest = useMouseRest();
  return (
    <>
      <button
        ref={button}
        type="button"
        onPointerEnter={rest.onPointerEnter}
        onPointerLeave={rest.hide}
        className={styles.event}
        title="Events"
        onClick={() => {
          // Otherwise the hover card could stay open while the dialog is shown.
          rest.hide();
          openDialog('events');
        }}
      >
        <span className={styles.day} aria-hidden="true">
          {day ? (
            <>
              <small>{weekday.format(day)}</small>
              {day.getDate()}
            </>
          ) : (
            <CalendarDays />
          )}
        </span>
        <span className="grow">
          <b className="truncate">{event?.name ?? 'Events'}</b>
          <small className="truncate">{when ?? none}</small>
        </span>
        {isLive && <Tag kind="live">Live</Tag>}
      </button>
      {rest.isOpen && button.current && event && (
        <EventHoverCard at={button.current} main={event} events={planned} />
      )}
    </>
  );
}
