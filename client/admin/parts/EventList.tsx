/*
 * Renders audit events as a list, in the order in which they are passed. Each row joins the
 * event's label, who was involved and any detail, with a relative time whose tooltip has the full
 * date. `Origin` adds the address and device unless the list is compact.
 */
import { ScrollText } from 'lucide-react';
import type { AuditEvent } from '#contract/installation/adminRecords.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { auditWho, getEventLabel } from '../words/auditWords.ts';
import { formatDateTime, formatRelative } from '../words/formats.ts';
import { AdminEmptyState } from './AdminEmptyState.tsx';
import styles from './events.module.css';

type EventListProps = {
  readonly events: readonly AuditEvent[];
  /** Hides IP addresses and devices. */
  readonly compact?: boolean;
  /** Called when the user clicks an IP address, to show all its events. */
  onIp?(ip: string): void;
};

/**
 * Indexed by an event's severity: 0 adds no class, 1 is a warning and 2 is serious.
 */
const SEVERITY_CLASSES = ['', styles.warning, styles.serious];

/**
 * An empty compact list gets one plain line, while the full list gets the large placeholder with a
 * hint.
 */
export function EventList({ events, compact, onIp }: EventListProps) {
  if (events.length === 0) {
    return compact ? (
      <p className={styles.none}>Nothing recorded yet.</p>
    ) : (
      <AdminEmptyState
        icon={<ScrollText />}
        title="Nothing recorded yet"
        hint="Events for this filter will show up here as they happen."
      />
    );
  }
  return (
    <ol className={joinClasses(styles.events, onIp && styles.full)}>
      {events.map(event => (
        <li key={event.id} className={SEVERITY_CLASSES[event.severity]}>
          <i />
          <span>
            <b>{getEventLabel(event.type)}</b> {auditWho(event)}
            {event.detail && ` · ${event.detail}`}
            {!compact && <Origin event={event} onIp={onIp} />}
          </span>
          <time dateTime={event.at} data-tip={formatDateTime(event.at)}>
            {formatRelative(event.at)}
          </time>
        </li>
      ))}
    </ol>
  );
}

function Origin({
  event: { ip, userAgent },
  onIp,
}: Pick<EventListProps, 'onIp'> & { readonly event: AuditEvent }) {
  // Either value may be missing. With only a device, the row shows it without the separating dot;
  // with neither, no empty line is left behind. The address is a button only if `onIp` is given,
  // and plain text otherwise.
  if (!ip && !userAgent) return null;
  return (
    <small title={userAgent ?? undefined}>
      {ip && onIp ? (
        <button type="button" data-tip="Show everything from this address" onClick={() => onIp(ip)}>
          {ip}
        </button>
      ) : (
        ip
      )}
      {ip && userAgent && ' · '}
      {userAgent}
    </small>
  );
}
