/*
 * Draws one event as a card whose main part opens the details, above a foot with the place and the
 * buttons that fit the event's state. The card keeps no state of its own: the progress of saving
 * an interest comes in as a prop, and clicks go out through callbacks. The interest button is
 * exported because the detail dialog shows it too, in its normal size.
 */
import { Bell, BellRing, LogIn, Share2 } from 'lucide-react';
import type { ServerEvent } from '#contract/places/events.ts';
import { Button } from '#ui/controls/Button.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { Card, CardMain } from '#ui/rows/Card.tsx';
import { EventPlace } from './EventFacts.tsx';
import { EventSummary } from './EventSummary.tsx';
import styles from './events.module.css';
import { isNewEvent } from './eventTimes.ts';

type EventCardProps = {
  event: ServerEvent;
  /**
   * Adds a Details button, which calls the same `onOpen` as a click on the main part.
   */
  canManage: boolean;
  /** True while a change of the user's interest is being saved. */
  busyInterest: boolean;
  onOpen(): void;
  onToggleInterest(): void;
  onShare(): void;
  onGoToChannel(channelId: string): void;
};

export function EventCard(props: EventCardProps) {
  const { event, canManage, busyInterest, onOpen, onToggleInterest, onShare, onGoToChannel } = props;
  const isLive = event.status === 'Active';
  // Decides which buttons the foot shows. A live voice event with a channel ID gets Go to Channel
  // in place of Share and Interested; a live event held elsewhere, or one that hasn't started,
  // keeps those two. Holding the ID instead of a flag also gives the click handler a value that is
  // known not to be null.
  const channelId = isLive && event.locationType === 'Voice' ? event.channelId : null;
  return (
    <Card className={joinClasses(styles.card, isLive && styles.now)}>
      <CardMain className={styles.summary} onClick={onOpen}>
        <EventSummary event={event} isNew={isNewEvent(event)} creator={event.creator} />
      </CardMain>
      <div className={styles.foot}>
        <span className={styles.place}>
          <EventPlace event={event} />
        </span>
        {/* biome-ignore lint/a11y/useSemanticElements: a group of buttons, not a form */}
        <span className={styles.steps} role="group" aria-label={event.name}>
          {canManage && (
            <Button kind="quiet" size="small" onClick={onOpen}>
              Details
            </Button>
          )}
          {channelId ? (
            <Button kind="primary" size="small" onClick={() => onGoToChannel(channelId)}>
              <LogIn className="icon-small" />
              Go to Channel
            </Button>
          ) : (
            <>
              <Button size="small" onClick={onShare}>
                <Share2 className="icon-small" />
                Share
              </Button>
              <InterestButton small event={event} busy={busyInterest} onToggle={onToggleInterest} />
            </>
          )}
        </span>
      </div>
    </Card>
  );
}

type InterestButtonProps = {
  event: ServerEvent;
  busy: boolean;
  small?: boolean;
  onToggle(): void;
};

/**
 * The label stays the same in both states, so `aria-pressed` tells screen readers what sighted
 * users see from the colour and the bell. `busy` receives either false or the label as text.
 */
export const InterestButton = ({ event: { isInterested }, busy, small, onToggle }: InterestButtonProps) => (
  <Button
    kind={isInterested ? 'warm' : undefined}
    size={small ? 'small' : undefined}
    aria-pressed={isInterested}
    busy={busy && 'Interested'}
    onClick={onToggle}
  >
    {isInterested ? <BellRing className="icon-small" /> : <Bell className="icon-small" />}
    Interested
  </Button>
);
