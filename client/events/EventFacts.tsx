/*
 * Gives the pieces that say when and where an event takes place, so that cards, dialogs and
 * previews word them alike. `EventWhen` and `EventPlace` ask only for the fields they read, which
 * lets an event that isn't saved yet use them too. `EventFacts` joins both with the name and the
 * count.
 */
import { CalendarDays, Users, Volume2 } from 'lucide-react';
import type { ReactNode } from 'react';
import type { ServerEvent } from '#contract/places/events.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import styles from './eventFacts.module.css';
import { eventWhenLabel } from './eventTimes.ts';

/** When an event starts. Highlighted while it is live. */
export const EventWhen = ({ event }: { event: Pick<ServerEvent, 'status' | 'startTime'> }) => (
  <span className={joinClasses(styles.when, event.status === 'Active' && styles.live)}>
    {eventWhenLabel(event)}
  </span>
);

type EventPlaceProps = {
  event: Pick<ServerEvent, 'locationType' | 'channelName' | 'externalLocation'>;
};

export function EventPlace({ event: { locationType, channelName, externalLocation } }: EventPlaceProps) {
  // Any type other than `Voice` falls back to the external location. A null place leaves the text
  // empty, and the title is then undefined so that React omits the attribute.
  const place = locationType === 'Voice' ? channelName : externalLocation;
  return (
    <>
      {locationType === 'Voice' ? <Volume2 className="icon-small" /> : <span aria-hidden="true">📍</span>}
      <span className="grow truncate" title={place ?? undefined}>
        {place}
      </span>
    </>
  );
}

/**
 * `children` go between the name and the line with the place; the hover card puts the description
 * there.
 */
export function EventFacts({ event, children }: { event: ServerEvent; children?: ReactNode }) {
  return (
    <>
      <p className={styles.line}>
        <CalendarDays className="icon-small" />
        <EventWhen event={event} />
      </p>
      <b className={`heading ${styles.title}`}>{event.name}</b>
      {children}
      <p className={styles.line}>
        <EventPlace event={event} />
        <Users className="icon-small" />
        <span title={`${event.interestedCount} interested`}>{event.interestedCount}</span>
      </p>
    </>
  );
}
