import type { EventAlertPayload, ServerEvent } from '#contract/places/events.ts';
import type { AppNotification } from '../notices/noticeRules.ts';

const isShown = ({ status }: ServerEvent) => status === 'Scheduled' || status === 'Active';

/** The list with the event in its newest form: the earliest first, without those that are over. */
export function upsertEvent(events: readonly ServerEvent[], event: ServerEvent): readonly ServerEvent[] {
  const isKnown = events.some(({ id }) => id === event.id);
  const all = isKnown ? events.map(one => (one.id === event.id ? event : one)) : [...events, event];
  return all.filter(isShown).sort((one, other) => Date.parse(one.startTime) - Date.parse(other.startTime));
}

/** What the user reads of an event that was planned, comes soon or has begun. */
export function eventNotice(alert: EventAlertPayload, serverName: string | undefined): AppNotification {
  const place = alert.locationName ? ` in ${alert.locationName}` : '';
  const server = serverName ? ` · ${serverName}` : '';
  switch (alert.kind) {
    case 'created':
      return {
        title: serverName ? `New event · ${serverName}` : 'New event scheduled',
        body: alert.name + place,
        kind: 'notify',
      };
    case 'startingSoon':
      return {
        title: `Starting soon: ${alert.name}`,
        body: `Your event starts soon${place}${server}`,
        kind: 'notify',
      };
    default:
      return {
        title: `${alert.name} is live now`,
        body: `The event has started${place}${server}`,
        kind: 'notify',
      };
  }
}
