import { useEvents } from '#core/servers/events.ts';
import { useServers } from '#core/servers/servers.ts';
import { Tag } from '#ui/marks/Tag.tsx';
import { featuredEvent } from './featuredEvent.ts';
import styles from './nextEvent.module.css';

const weekday = new Intl.DateTimeFormat(undefined, { weekday: 'short' });
const dayAndTime = new Intl.DateTimeFormat(undefined, {
  weekday: 'short',
  month: 'short',
  day: 'numeric',
  hour: 'numeric',
  minute: '2-digit',
});

/** What goes on in the server, or comes next. */
export function NextEvent() {
  const currentId = useServers(state => state.currentId);
  const event = useEvents(({ events, serverId }) =>
    serverId === currentId ? featuredEvent(events) : undefined,
  );
  if (!event) return null;
  const start = new Date(event.startTime);
  const isLive = event.status === 'Active';
  return (
    <div className={styles.event}>
      <span className={styles.day} aria-hidden="true">
        <small>{weekday.format(start)}</small>
        {start.getDate()}
      </span>
      <span className="grow">
        <b className="cut" title={event.name}>
          {event.name}
        </b>
        <small>{isLive ? 'Happening now' : dayAndTime.format(start)}</small>
      </span>
      {isLive && <Tag kind="live">Live</Tag>}
    </div>
  );
}
