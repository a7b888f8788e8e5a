import { CalendarDays } from 'lucide-react';
import { useRef } from 'react';
import type { ServerEvent } from '#contract/places/events.ts';
import { datesWith } from '#core/format.ts';
import { lazyComponent } from '#core/lazyComponent.ts';
import { openDialog } from '#core/navigation/screens.ts';
import { useEvents } from '#core/servers/events.ts';
import { useServers } from '#core/servers/servers.ts';
import { Tag } from '#ui/marks/Tag.tsx';
import { useMouseRest } from '../useMouseRest.ts';
import styles from './nextEvent.module.css';

/** The event that goes on, else the one that begins next. */
function featuredEvent(events: readonly ServerEvent[]): ServerEvent | undefined {
  const scheduled = events
    .filter(({ status }) => status === 'Scheduled')
    .sort((a, b) => Date.parse(a.startTime) - Date.parse(b.startTime));
  return events.find(({ status }) => status === 'Active') ?? scheduled[0];
}

const EventHoverCard = lazyComponent(() => import('#events/EventHoverCard.tsx'));

const weekday = new Intl.DateTimeFormat(undefined, { weekday: 'short' });
const dayAndTime = datesWith({
  weekday: 'short',
  month: 'short',
  day: 'numeric',
  hour: 'numeric',
  minute: '2-digit',
});

/** What goes on in the server, or comes next. Always there and equally high, so that the channels keep their place. */
export function NextEvent() {
  const currentId = useServers(state => state.currentId);
  const isLoading = useEvents(({ serverId, loading }) => !currentId || serverId !== currentId || loading);
  const count = useEvents(({ events, serverId }) => (serverId === currentId ? events.length : 0));
  const event = useEvents(({ events, serverId }) =>
    serverId === currentId ? featuredEvent(events) : undefined,
  );
  const start = event && new Date(event.startTime);
  const isLive = event?.status === 'Active';
  const hasFailed = useEvents(state => state.hasFailed);
  const nothing = hasFailed ? 'Could not load the events.' : 'Plan something together';
  const none = count > 0 ? `${count} events · View calendar` : nothing;
  const when = isLive ? 'Happening now' : start && dayAndTime(start);
  const events = useEvents(state => state.events);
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
          rest.hide();
          openDialog('events');
        }}
      >
        <span className={styles.day} aria-hidden="true">
          {start ? (
            <>
              <small>{weekday.format(start)}</small>
              {start.getDate()}
            </>
          ) : (
            <CalendarDays />
          )}
        </span>
        <span className="grow">
          <b className="truncate">{event?.name ?? 'Events'}</b>
          <small className="truncate">{when ?? (isLoading ? '\u00a0' : none)}</small>
        </span>
        {isLive && <Tag kind="live">Live</Tag>}
      </button>
      {rest.isOpen && button.current && event && (
        <EventHoverCard at={button.current} main={event} events={events} />
      )}
    </>
  );
}
