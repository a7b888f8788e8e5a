/*
 * Shows one event in a dialog, with one tab for its facts and one for the people interested. The
 * actions depend on the event's status and on `canManage`. Starting, editing and changing the
 * interest go to the parent through callbacks, while cancelling and ending are sent from here. The
 * dialog keeps no copy of the event, so its content and buttons follow the `event` prop.
 */
import { CalendarDays, CalendarX2, Ellipsis, Link, Pencil, Play, Users, X } from 'lucide-react';
import { useRef, useState } from 'react';
import type { ServerEvent } from '#contract/places/events.ts';
import { useAction } from '#core/actions/useAction.ts';
import { eventLink } from '#core/navigation/eventLinks.ts';
import { useCopied } from '#core/page/useCopied.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { cancelEvent, endEvent } from '#core/servers/events.ts';
import { formatCount } from '#core/text/format.ts';
import { HomeFace } from '#parts/HomeFace.tsx';
import { LinkedText } from '#parts/links/InAppLink.tsx';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Tabs } from '#ui/controls/Tabs.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { Menu, MenuItem } from '#ui/layers/Menu.tsx';
import { Outcome } from '#ui/notices/Outcome.tsx';
import { InterestButton } from './EventCard.tsx';
import { EventPlace, EventWhen } from './EventFacts.tsx';
import styles from './eventDetail.module.css';

type EventDetailProps = {
  event: ServerEvent;
  /**
   * Gates the More menu, Start and End Event. Copy Link doesn't depend on it, and neither does the
   * interest button.
   */
  canManage: boolean;
  /** True while a change of the user's interest is being saved. */
  busyInterest: boolean;
  /** Why the last change of the user's interest failed. */
  error: string;
  onClose(): void;
  onToggleInterest(): void;
  onStart(): void;
  onEdit(): void;
};

export function EventDetail(props: EventDetailProps) {
  const { event, canManage, busyInterest, error, onClose, onToggleInterest, onStart, onEdit } = props;
  // Belongs to the mounted dialog and not to the event: passing another event to the same dialog
  // keeps the chosen tab.
  const [tab, setTab] = useState<'info' | 'interested'>('info');
  const { isCopied, copy } = useCopied();
  // Splits the actions. An event that isn't live offers Interested, and Start to those who manage
  // it; a live one drops both and offers them End Event.
  const isLive = event.status === 'Active';
  // Cancelling and ending share this one action, and with it one busy state and one error.
  // Cancelling a live event from the menu therefore shows on the End Event button as well.
  const changing = useAction();
  // Defined here and handed to `More` as a callback, so that a failure appears in the dialog and
  // doesn't depend on the menu being open.
  const cancel = () =>
    changing.run({ errorText: 'Could not cancel the event.' }, () => cancelEvent(event.id));
  const end = () => changing.run({ errorText: 'Could not end the event.' }, () => endEvent(event.id));
  // An empty `error` lets the failure of cancelling or ending through. If both are set, the
  // parent's text is the one shown.
  const failure = error || changing.error;
  return (
    <Dialog
      title={event.name}
      className={styles.detail}
      onClose={onClose}
      above={
        event.coverImageUrl && <img className={styles.cover} src={getMediaUrl(event.coverImageUrl)} alt="" />
      }
      end={
        <IconButton label="Close" onClick={onClose}>
          <X />
        </IconButton>
      }
      actions={
        <>
          {canManage && <More event={event} onEdit={onEdit} onCancelEvent={cancel} />}
          <Button onClick={() => copy(eventLink(event.id))}>
            <Link className="icon-small" />
            {isCopied ? 'Copied!' : 'Copy Link'}
          </Button>
          {!isLive && <InterestButton event={event} busy={busyInterest} onToggle={onToggleInterest} />}
          {canManage && !isLive && (
            <Button kind="primary" onClick={onStart}>
              <Play className="icon-small" />
              Start
            </Button>
          )}
          {canManage && isLive && (
            <Button kind="danger" busy={changing.busy && 'End Event'} onClick={end}>
              End Event
            </Button>
          )}
        </>
      }
    >
      <Tabs
        label="About the event"
        className={styles.tabs}
        value={tab}
        onChange={setTab}
        tabs={[
          ['info', 'Event Info'],
          ['interested', `${event.interestedCount} Interested`],
        ]}
      />
      {tab === 'info' ? <Info event={event} /> : <Interested event={event} />}
      {failure && <Outcome text={failure} isError />}
    </Dialog>
  );
}

/**
 * Takes its types from the dialog's props, so the two can't drift apart. The menu offers editing
 * only while the status is `Scheduled`, together with the rule below it; cancelling doesn't depend
 * on the status.
 */
type MoreProps = Pick<EventDetailProps, 'event' | 'onEdit'> & { onCancelEvent(): void };

/** Menu for people who can manage the event. */
function More({ event, onEdit, onCancelEvent }: MoreProps) {
  // The menu is placed at this element, so it is drawn only when the ref is filled. That holds by
  // the time a click opens it, as React sets the ref when it mounts the button.
  const button = useRef<HTMLButtonElement>(null);
  // Changed from two sides: the button toggles it, and the menu's `onClose` sets it to false. It
  // also feeds `aria-expanded`, which keeps the announced state in step with what is drawn.
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <Button
        ref={button}
        kind="quiet"
        className={styles.more}
        aria-haspopup="menu"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        <Ellipsis className="icon-small" />
        More
      </Button>
      {isOpen && button.current && (
        <Menu at={button.current} label="More" onClose={() => setOpen(false)}>
          {event.status === 'Scheduled' && (
            <>
              <MenuItem icon={<Pencil />} onClick={onEdit}>
                Edit event
              </MenuItem>
              <hr />
            </>
          )}
          <MenuItem danger icon={<CalendarX2 />} onClick={onCancelEvent}>
            Cancel event
          </MenuItem>
        </Menu>
      )}
    </>
  );
}

function Info({ event }: { event: ServerEvent }) {
  // The number is taken from `interestedCount`, as in the tab's label, and not from the length of
  // the list in the other tab. The verb is part of both forms given to `formatCount`, because the
  // word after them is the same: "person is interested", "people are interested".
  const { interestedCount, creator, description } = event;
  return (
    <>
      <ul className={styles.lines}>
        <li>
          <CalendarDays className="icon-small" />
          <EventWhen event={event} />
        </li>
        <li>
          <EventPlace event={event} />
        </li>
        <li>
          <Users className="icon-small" />
          {formatCount(interestedCount, 'person is', 'people are')} interested
        </li>
        <li>
          <HomeFace person={creator} size={20} />
          <span>
            Created by <bdi>{creator.displayName}</bdi>
          </span>
        </li>
      </ul>
      {description && (
        <p className={`text ${styles.description}`}>
          <LinkedText text={description} />
        </p>
      )}
    </>
  );
}

/**
 * The people come with the event itself, so changing to this tab sends no request from here.
 */
function Interested({ event: { interested } }: { event: ServerEvent }) {
  // Returns before the list is built, so that an empty `ul` is never drawn.
  if (interested.length === 0) return <p>No one is interested yet.</p>;
  return (
    <ul className={styles.people}>
      {interested.map(person => (
        <li key={person.id}>
          <HomeFace person={person} size={32} />
          <span className="truncate">{person.displayName}</span>
        </li>
      ))}
    </ul>
  );
}
