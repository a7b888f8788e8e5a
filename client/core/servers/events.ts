import { create } from 'zustand';
import type { EventAlertPayload, ServerEvent, ServerEventInput } from '#contract/places/events.ts';
import { latestOnly, once } from '../async.ts';
import { getHub } from '../hub/chatHub.ts';
import { notify } from '../notices/notify.ts';
import { api } from '../requests/api.ts';
import { useAuth } from '../session/auth.ts';
import { eventNotice, upsertEvent } from './eventRules.ts';
import { useServers } from './servers.ts';

type Events = {
  /** What is planned or goes on in one server. */
  readonly events: readonly ServerEvent[];
  readonly serverId: string | null;
  readonly loading: boolean;
  /** A failure leaves an empty list. */
  load(serverId: string): Promise<void>;
  /** The changes pass a failure on; nothing is shown before the server has agreed. */
  create(serverId: string, input: ServerEventInput): Promise<ServerEvent>;
  update(eventId: string, input: ServerEventInput): Promise<ServerEvent>;
  remove(eventId: string): Promise<void>;
  toggleInterest(eventId: string, interested: boolean): Promise<ServerEvent>;
  start(eventId: string): Promise<ServerEvent>;
  end(eventId: string): Promise<ServerEvent>;
  wire(): void;
};

/** The events of the server that the user looks at. */
export const useEvents = create<Events>()((set, get) => {
  const begin = latestOnly();

  async function changed(request: Promise<ServerEvent>): Promise<ServerEvent> {
    const event = await request;
    // The user may have gone to another server meanwhile.
    if (event.serverId === get().serverId) set({ events: upsertEvent(get().events, event) });
    return event;
  }

  function reload(serverId: string): void {
    if (serverId === get().serverId) void get().load(serverId);
  }

  function tell(alert: EventAlertPayload): void {
    if (!useAuth.getState().user) return;
    const server = useServers.getState().servers.find(({ id }) => id === alert.serverId);
    notify(eventNotice(alert, server?.name));
    reload(alert.serverId);
  }

  return {
    events: [],
    serverId: null,
    loading: false,
    async load(serverId) {
      const isLatest = begin();
      // The last server's events must not stand under this one's name meanwhile.
      const events = serverId === get().serverId ? get().events : [];
      set({ events, serverId, loading: true });
      const loaded = await api.serverEvents(serverId).catch(() => []);
      if (isLatest()) set({ events: loaded, loading: false });
    },
    create: (serverId, input) => changed(api.createEvent(serverId, input)),
    update: (eventId, input) => changed(api.updateEvent(eventId, input)),
    async remove(eventId) {
      await api.deleteEvent(eventId);
      set({ events: get().events.filter(({ id }) => id !== eventId) });
    },
    toggleInterest: (eventId, interested) => changed(api.setEventInterest(eventId, interested)),
    start: eventId => changed(api.startEvent(eventId)),
    end: eventId => changed(api.endEvent(eventId)),
    wire: once(() => {
      const hub = getHub();
      hub.on('EventsChanged', ({ serverId }) => reload(serverId));
      hub.on('EventAlert', tell);
    }),
  };
});
