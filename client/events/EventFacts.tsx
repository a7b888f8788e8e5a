import { CalendarDays, Users, Volume2 } from 'lucide-react';
import type { ReactNode } from 'react';
import type { ServerEvent } from '#contract/places/events.ts';
import { classes } from '#ui/classes.ts';
import styles from './eventFacts.module.css';
import { eventWhenLabel } from './eventTimes.ts';

/** When an event starts; lit while it goes on. */
export const EventWhen = ({ event }: { event: ServerEvent }) => (
  <span className={classes(styles.when, event.status === 'Active' && styles.live)}>
    {eventWhenLabel(event)}
  </span>
);

/** When it is, what it is called, where, and how many want to come. */
export function EventFacts({ event, children }: { event: ServerEvent; children?: ReactNode }) {
  const { name, locationType, channelName, externalLocation, interestedCount } = event;
  return (
    <>
      <p className={styles.line}>
        <CalendarDays className="icon-small" />
        <EventWhen event={event} />
      </p>
      <b className={`heading ${styles.title}`}>{name}</b>
      {children}
      <p className={styles.line}>
        {locationType === 'Voice' ? <Volume2 className="icon-small" /> : <span aria-hidden="true">📍</span>}
        <span className="grow truncate">{locationType === 'Voice' ? channelName : externalLocation}</span>
        <Users className="icon-small" />
        <span title={`${interestedCount} interested`}>{interestedCount}</span>
      </p>
    </>
  );
}
