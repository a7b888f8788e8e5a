/*
 * Draws the cover, start, name and description of an event, without deciding what a click does.
 * `EventCard` puts this summary in a clickable area, while `EventPreview` puts it in a plain one
 * for events that may not be saved yet. Optional parts are left out when their values are missing,
 * so one layout serves both.
 */
import { CalendarDays } from 'lucide-react';
import type { ComponentProps } from 'react';
import type { PublicUser } from '#contract/people/session.ts';
import type { ServerEvent } from '#contract/places/events.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { HomeFace } from '#parts/HomeFace.tsx';
import { LiveDot } from '#ui/marks/LiveSigns.tsx';
import { Tag } from '#ui/marks/Tag.tsx';
import { Card } from '#ui/rows/Card.tsx';
import { EventPlace, EventWhen } from './EventFacts.tsx';
import styles from './events.module.css';

type EventSummaryProps = {
  /** `interestedCount` is missing for an event that isn't saved yet. */
  event: Pick<ServerEvent, 'status' | 'startTime' | 'name' | 'description' | 'coverImageUrl'> &
    Partial<Pick<ServerEvent, 'interestedCount'>>;
  /**
   * Shows the NEW tag. The summary doesn't work this out itself: `EventCard` passes the result of
   * `isNewEvent`, and the preview passes nothing.
   */
  isNew?: boolean;
  creator?: PublicUser;
};

export function EventSummary({ event, isNew, creator }: EventSummaryProps) {
  // What counts as missing differs by field. `interestedCount` is compared with undefined, so a
  // count of 0 is still shown, whereas an empty description is skipped and an empty cover URL
  // gives the calendar sign.
  const { status, name, description, coverImageUrl, interestedCount } = event;
  return (
    <>
      {coverImageUrl ? (
        <img className={styles.cover} src={getMediaUrl(coverImageUrl)} alt="" />
      ) : (
        <i className={styles.plain}>
          <CalendarDays className={styles.sign} />
        </i>
      )}
      <span className={styles.top}>
        {isNew && <Tag kind="live">NEW</Tag>}
        {status === 'Active' ? <LiveDot /> : <CalendarDays className="icon-small" />}
        <span className="grow truncate">
          <EventWhen event={event} />
        </span>
        {creator && <HomeFace person={creator} size={24} />}
        {interestedCount !== undefined && (
          <span className={styles.count} title={`${interestedCount} interested`}>
            👥 {interestedCount}
          </span>
        )}
      </span>
      <b className="heading truncate" title={name}>
        {name}
      </b>
      {description && <span className={`truncate ${styles.description}`}>{description}</span>}
    </>
  );
}

type EventPreviewProps = {
  /**
   * Joins the fields that the summary needs with those that `EventPlace` reads. Deriving both from
   * the components makes a new required field there an error for callers here, while
   * `interestedCount` stays optional.
   */
  event: EventSummaryProps['event'] & ComponentProps<typeof EventPlace>['event'];
};

/**
 * Shares its class names with `EventCard` to look like the finished card, but has a plain `div`
 * instead of `CardMain` and no buttons in the foot, so there is nothing to click.
 */
export const EventPreview = ({ event }: EventPreviewProps) => (
  <Card className={styles.card}>
    <div className={styles.summary}>
      <EventSummary event={event} />
    </div>
    <div className={styles.foot}>
      <span className={styles.place}>
        <EventPlace event={event} />
      </span>
    </div>
  </Card>
);
