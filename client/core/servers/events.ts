import type { EventAlertPayload, ServerEvent, ServerEventInput } from '#contract/places/events.ts';
import { subscribeHubEvents } from '../hub/subscribeHubEvents.ts';
import { combineStops } from '../listeners.ts';
import { createSharedList } from '../loading/sharedData.ts';
import type { AppNotification } from '../notifications/notificationRules.ts';
import { notify } from '../notifications/notify.ts';
import { api } from '../requests/api.ts';
import { useAuth } from '../session/auth.ts';
import { useServers } from './servers.ts';

/** Returns the notification for an event that was created, starts soon or has started. */
function createEventNotification(alert: EventAlertPayload, serverName: string | undefined): AppNotification {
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

const currentId = () => useServers.getState().currentId;

async function loadEvents(): Promise<readonly ServerEvent[]> {
  const serverId = currentId();
  const loaded = serverId === null ? [] : await api.serverEvents(serverId);
  return loaded
    .filter(({ status }) => status === 'Scheduled' || status === 'Active')
    .sort((one, other) => Date.parse(one.startTime) - Date.parse(other.startTime));
}

/** The upcoming and running events of the current server, by start time. */
export const events = createSharedList<ServerEvent>({
  load: loadEvents,
  getErrorText: () => 'Could not load the events.',
  follow: reload =>
    combineStops([
      useServers.subscribe((now, before) => {
        if (now.currentId === before.currentId) return;
        // The previous server's events must not appear under the new server's name.
        events.forget();
        reload();
      }),
      subscribeHubEvents({
        EventsChanged: ({ serverId }) => serverId === currentId() && reload(),
        // Events contain the names and pictures of the people who are interested.
        DirectoryChanged: reload,
      }),
    ]),
});
export const useEvents = events.useItems;

/**
 * Reloads the list after a change, because the response may be outdated: someone else may have changed or cancelled the
 * event since. Rejects if the change fails.
 */
const reloadAfter = <Answer>(request: Promise<Answer>): Promise<Answer> => request.finally(events.reload);

export const createEvent = (serverId: string, input: ServerEventInput) =>
  reloadAfter(api.createEvent(serverId, input));
export const updateEvent = (eventId: string, input: ServerEventInput) =>
  reloadAfter(api.updateEvent(eventId, input));
export const setInterest = (eventId: string, isInterested: boolean) =>
  reloadAfter(api.setEventInterest(eventId, isInterested));
export const startEvent = (eventId: string) => reloadAfter(api.startEvent(eventId));
export const endEvent = (eventId: string) => reloadAfter(api.endEvent(eventId));
export const cancelEvent = (eventId: string) => reloadAfter(api.deleteEvent(eventId));

/** Loads the events and shows their alerts. Returns a function that stops it. */
export const startEvents = (): (() => void) =>
  combineStops([
    events.start(),
    subscribeHubEvents({
      EventAlert(alert) {
        if (!useAuth.getState().user) return;
        const server = useServers.getState().servers.find(({ id }) => id === alert.serverId);
        notify(createEventNotification(alert, server?.name));
        if (alert.serverId === currentId()) void events.reload();
      },
    }),
  ]);
