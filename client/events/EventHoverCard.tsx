/*
 * Floats beside an element and previews one main event in full, followed by a short list of the
 * others. It only displays: it has no controls, and the caller chooses the main event and the
 * anchor.
 */
import type { ServerEvent } from '#contract/places/events.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { Anchored } from '#ui/layers/Anchored.tsx';
import { keepInView, type Placement } from '#ui/layers/placement.ts';
import { EventFacts, EventWhen } from './EventFacts.tsx';
import styles from './eventFacts.module.css';

/**
 * Counts the events besides `main`. With five others, three are listed and the last line says "+2
 * more"; with exactly three, that line is left out.
 */
const MAX_OTHERS = 3;

/**
 * Starts 16 to the right of the anchor with the tops level, then lets `keepInView` adjust the
 * position to the view.
 */
const BESIDE: Placement = ({ right, top }, layer, view) => keepInView({ x: right + 16, y: top }, layer, view);

type EventHoverCardProps = {
  at: Element;
  main: ServerEvent;
  /** All events to show, including `main`. */
  events: readonly ServerEvent[];
};

/** Preview of the live or next event, and of the ones after it. */
export default function EventHoverCard({ at, main, events }: EventHoverCardProps) {
  // Compares objects and not IDs, so `main` must be the very object that is in `events`. A copy of
  // it would be listed a second time.
  const others = events.filter(event => event !== main);
  return (
    <Anchored at={at} placement={BESIDE} role="tooltip" className={`float ${styles.card}`}>
      {main.coverImageUrl && <img src={getMediaUrl(main.coverImageUrl)} alt="" />}
      <EventFacts event={main}>
        {main.description && <p className={`text ${styles.description}`}>{main.description}</p>}
      </EventFacts>
      {others.length > 0 && (
        <ul>
          {others.slice(0, MAX_OTHERS).map(event => (
            <li key={event.id}>
              <EventWhen event={event} /> {event.name}
            </li>
          ))}
          {others.length > MAX_OTHERS && <li>+{others.length - MAX_OTHERS} more</li>}
        </ul>
      )}
      <small>Click to open events</small>
    </Anchored>
  );
}
