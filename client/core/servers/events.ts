import { create } from 'zustand';
import type { EventAlertPayload, ServerEvent, ServerEventInput } from '#contract/places/events.ts';
import { askedAgain } from '../async.ts';
import { subscribeHubReconnected } from '../hub/chatHub.ts';
import { hearHub } from '../hub/hearHub.ts';
import { together } from '../listeners.ts';
import { tellNews, useNews } from '../notices/news.ts';
import type { AppNotification } from '../notices/noticeRules.ts';
import { notify } from '../notices/notify.ts';
import { api } from '../requests/api.ts';
import { makeOnce, type Writing } from '../requests/makeOnce.ts';
import { savesOver } from '../requests/savesOver.ts';
import { useAuth } from '../session/auth.ts';
import { useServers } from './servers.ts';

type Events = {
  /** What is planned or goes on in one server. */
  readonly events: readonly ServerEvent[];
  readonly serverId: string | null;
  readonly loading: boolean;
  /** The newest try to load them has failed. */
  readonly hasFailed: boolean;
  /** After a failure, the last list known of that server stays. */
  load(serverId: string): Promise<void>;
  /** The changes pass a failure on; nothing is shown before the server has agreed. */
  create(written: Writing, serverId: string, input: ServerEventInput): Promise<ServerEvent>;
  update(eventId: string, changes: Partial<ServerEventInput>): Promise<ServerEvent>;
  remove(eventId: string): Promise<void>;
  toggleInterest(eventId: string, interested: boolean): Promise<ServerEvent>;
  start(eventId: string): Promise<ServerEvent>;
  end(eventId: string): Promise<ServerEvent>;
};

const saveEvent = savesOver(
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

const isShown = ({ status }: ServerEvent) => status === 'Scheduled' || status === 'Active';

/** The list with the event in its newest form: the earliest first, without those that are over. */
function upsertEvent(events: readonly ServerEvent[], event: ServerEvent): readonly ServerEvent[] {
  const isKnown = events.some(({ id }) => id === event.id);
  const all = isKnown ? events.map(one => (one.id === event.id ? event : one)) : [...events, event];
  return all.filter(isShown).sort((one, other) => Date.parse(one.startTime) - Date.parse(other.startTime));
}

/** What the user reads of an event that was planned, comes soon or has begun. */
function eventNotice(alert: EventAlertPayload, serverName: string | undefined): AppNotification {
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

/** The events of the server that the user looks at. */
export const useEvents = create<Events>()((set, get) => {
  const list = askedAgain(api.serverEvents);

  /** Shows what the server has accepted, and loads the list again: others change it too. */
  function show(serverId: string | null, events: readonly ServerEvent[]): void {
    // The user may have gone to another server meanwhile.
    if (serverId === null || serverId !== get().serverId) return;
    list.outdate();
    set({ events });
    void get().load(serverId);
  }

  async function changed(request: Promise<ServerEvent>): Promise<ServerEvent> {
    const event = await request;
    show(event.serverId, upsertEvent(get().events, event));
    return event;
  }

  const createEvent = makeOnce((serverId: string, input: ServerEventInput) => ({
    known: get().serverId === serverId ? get().events : undefined,
    list: () => api.serverEvents(serverId),
    isIt: ({ creator, name }) => creator.id === useAuth.getState().user?.id && name === input.name,
    send: () => api.createEvent(serverId, input),
  }));

  return {
    events: [],
    serverId: null,
    loading: false,
    hasFailed: false,
    async load(serverId) {
      // The last server's events must not stand under this one's name meanwhile.
      if (serverId !== get().serverId) set({ events: [], serverId, hasFailed: false });
      set({ loading: true });
      const loaded = await list.load(serverId).catch(() => null);
      if (serverId !== get().serverId || loaded === undefined) return;
      set({ loading: false, hasFailed: list.isOld(), ...(loaded && { events: loaded }) });
    },
    create: (...event) => changed(createEvent(...event)),
    update: (eventId, changes) => changed(saveEvent(() => changes, eventId)),
    async remove(eventId) {
      const { serverId } = get();
      await api.deleteEvent(eventId);
      show(
        serverId,
        get().events.filter(({ id }) => id !== eventId),
      );
    },
    toggleInterest: (eventId, interested) => changed(api.setEventInterest(eventId, interested)),
    start: eventId => changed(api.startEvent(eventId)),
    end: eventId => changed(api.endEvent(eventId)),
  };
});

/** Gives the function that ends it. */
export function startEvents(): () => void {
  const reload = (serverId: string | null) => {
    const shown = useEvents.getState();
    if (serverId !== null && serverId === shown.serverId) void shown.load(serverId);
  };
  return together([
    hearHub({
      EventsChanged: ({ serverId }) => reload(serverId),
      // The events hold the names and faces of who comes.
      DirectoryChanged: () => reload(useEvents.getState().serverId),
      EventAlert(alert) {
        if (!useAuth.getState().user) return;
        const server = useServers.getState().servers.find(({ id }) => id === alert.serverId);
        const notice = eventNotice(alert, server?.name);
        notify(notice);
        // Whoever has the app in front only hears that. What leads somewhere must not go unread for it.
        if (!useNews.getState().news?.target) tellNews({ title: notice.title, text: notice.body });
        reload(alert.serverId);
      },
    }),
    subscribeHubReconnected(() => reload(useEvents.getState().serverId)),
  ]);
}
