import type { EventAlertPayload, ServerEvent, ServerEventInput } from '#contract/places/events.ts';
import { createSharedList } from '../asking/sharedData.ts';
import { subscribeHubEvents } from '../hub/subscribeHubEvents.ts';
import { combineStops } from '../listeners.ts';
import type { AppNotification } from '../notifications/notificationRules.ts';
import { notify } from '../notifications/notify.ts';
import { showToast, useToastMessage } from '../notifications/toastMessage.ts';
import { api } from '../requests/api.ts';
import { ensureRemoved } from '../requests/ensureRemoved.ts';
import { makeOnce, type Submission } from '../requests/makeOnce.ts';
import { createRecordSaver } from '../requests/recordSaver.ts';
import { useAuth } from '../session/auth.ts';
import { useServers } from './servers.ts';

const saveEvent = createRecordSaver(
  async (eventId: string): Promise<ServerEventInput> => {
    const event = await api.getEvent(eventId);
    const { name, description, locationType, channelId, externalLocation } = event;
    const { startTime, frequency, coverImageUrl } = event;
    return {
      name,
      description,
      locationType,
      channelId,
      externalLocation,
      startTime,
      frequency,
      coverImageUrl,
    };
  },
  (whole, eventId) => api.updateEvent(eventId, whole),
);

/** What the user reads of an event that was planned, comes soon or has begun. */
function eventNotification(alert: EventAlertPayload, serverName: string | undefined): AppNotification {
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

/** What is planned or goes on in the current server. */
export const events = createSharedList<ServerEvent>({
  async load() {
    const serverId = currentId();
    return serverId === null ? [] : api.serverEvents(serverId);
  },
  getErrorText: () => 'Could not load the events.',
  follow: reload =>
    combineStops([
      useServers.subscribe((now, before) => {
        if (now.currentId === before.currentId) return;
        // The last server's events must not stand under this one's name meanwhile.
        events.forget();
        reload();
      }),
      subscribeHubEvents({
        EventsChanged: ({ serverId }) => serverId === currentId() && reload(),
        // The events hold the names and faces of who comes.
        DirectoryChanged: reload,
      }),
    ]),
});
export const useEvents = events.useItems;

/**
 * The changes pass a failure on. Once they end, the list is as new as can be: an answer may come so late that somebody else
 * has changed or cancelled the event since.
 */
const changing = <Answer>(request: Promise<Answer>): Promise<Answer> => request.finally(events.reload);

const makeEvent = makeOnce((serverId: string, input: ServerEventInput) => ({
  known: serverId === currentId() ? events.now() : undefined,
  list: () => api.serverEvents(serverId),
  isIt: ({ creator, name }) => creator.id === useAuth.getState().user?.id && name === input.name,
  send: () => api.createEvent(serverId, input),
}));

/** The user's own last change, by its alert: no notice is shown for it. */
let ownDeed = '';

export function createEvent(written: Submission, serverId: string, input: ServerEventInput) {
  ownDeed = `created ${input.name}`;
  return changing(makeEvent(written, serverId, input));
}
export const updateEvent = (eventId: string, changes: Partial<ServerEventInput>) =>
  changing(saveEvent(() => changes, eventId));
export const setInterest = (eventId: string, isInterested: boolean) =>
  changing(api.setEventInterest(eventId, isInterested));
export function startEvent(eventId: string) {
  ownDeed = `started ${events.items().find(({ id }) => id === eventId)?.name}`;
  return changing(api.startEvent(eventId));
}
/** What has ended is in the list no more, either: at once, since that may not load. */
const takingAway = ({ id, serverId }: ServerEvent, request: Promise<unknown>) =>
  changing(
    ensureRemoved(id, request, () => api.serverEvents(serverId)).then(() =>
      events.change(known => known.filter(one => one.id !== id)),
    ),
  );
export const endEvent = (event: ServerEvent) => takingAway(event, api.endEvent(event.id));
export const cancelEvent = (event: ServerEvent) => takingAway(event, api.deleteEvent(event.id));

/** Gives the function that ends it. */
export const startEvents = (): (() => void) =>
  combineStops([
    events.start(),
    subscribeHubEvents({
      EventAlert(alert) {
        if (!useAuth.getState().user) return;
        const server = useServers.getState().servers.find(({ id }) => id === alert.serverId);
        const notice = eventNotification(alert, server?.name);
        notify(notice);
        const isOwn = ownDeed === `${alert.kind} ${alert.name}`;
        if (isOwn) ownDeed = '';
        // With the app in front, `notify` is only a sound. News that lead somewhere are not replaced.
        else if (!useToastMessage.getState().news?.target)
          showToast({ title: notice.title, text: notice.body });
        if (alert.serverId === currentId()) void events.reload();
      },
    }),
  ]);
