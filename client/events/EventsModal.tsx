/*
 * Shows the current server's events as a list, with dialogs layered over it for one event's
 * details, for confirming a start, for planning and for sharing. The list comes from the events
 * store, while local state holds which event is open, which one is about to start and which other
 * dialog is above. Cards and the detail view report clicks to the handlers in ServerEvents, which
 * change an event or switch dialogs. A newly created event leads from the wizard straight to the
 * share dialog.
 */
import { CalendarDays, Plus, X } from 'lucide-react';
import { useState } from 'react';
import type { ServerEvent } from '#contract/places/events.ts';
import type { Server } from '#contract/places/servers.ts';
import { useAction } from '#core/actions/useAction.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import type { ScreenProps } from '#core/navigation/screens.ts';
import { useCurrentServer, usePermissions } from '#core/servers/currentServer.ts';
import { events, setInterest, useEvents } from '#core/servers/events.ts';
import { useServerList } from '#core/servers/serverLists.ts';
import { SERVER_COLOR } from '#core/servers/servers.ts';
import { useAuth } from '#core/session/auth.ts';
import { formatCount } from '#core/text/format.ts';
import { useClock } from '#core/time/useClock.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { EmptyHint } from '#ui/notices/EmptyHint.tsx';
import { Loaded } from '#ui/notices/Loaded.tsx';
import { Outcome } from '#ui/notices/Outcome.tsx';
import { EventCard } from './EventCard.tsx';
import { EventDetail } from './EventDetail.tsx';
import { EventShareDialog } from './EventShareDialog.tsx';
import styles from './events.module.css';
import { StartEventConfirm } from './StartEventConfirm.tsx';
import { EventWizard } from './wizard/EventWizard.tsx';

type EventsModalProps = ScreenProps['events'];

/**
 * Renders nothing while there is no current server. The key joins the server id and the event id,
 * so a change of either mounts ServerEvents anew. Without it, the open event and a half-finished
 * dialog would carry over, because `eventId` is read just once, as initial state.
 */
export default function EventsModal({ eventId, onClose }: EventsModalProps) {
  const server = useCurrentServer();
  return (
    server && (
      <ServerEvents key={`${server.id} ${eventId}`} server={server} eventId={eventId} onClose={onClose} />
    )
  );
}

/** The dialog that is open above the list. */
type Above =
  | { readonly kind: 'wizard'; readonly existing?: ServerEvent }
  | { readonly kind: 'share'; readonly event: ServerEvent };

function ServerEvents({ server, eventId, onClose }: EventsModalProps & { server: Server }) {
  const all = useEvents();
  const known = events.store();
  // The channel list can be undefined, and the wizard then gets an empty list of voice channels.
  const voiceChannels = useServerList(server.id, 'channels')?.filter(({ type }) => type === 'Voice') ?? [];
  const userId = useAuth(state => state.user?.id);
  const permissions = usePermissions(server.id);
  const [above, setAbove] = useState<Above | null>(null);
  // An id without a match in the list opens no detail view. If the event arrives in the list
  // later, the view appears then.
  const [openId, setOpenId] = useState(eventId ?? null);
  // The confirmation needs this id to equal the id of the open event, so it disappears together
  // with the event.
  const [startingId, setStartingId] = useState<string | null>(null);
  const { isBusyWith, error, getErrorFor, run } = useAction();
  // Updates relative times like "Starting in 5m".
  useClock();

  // Looked up on each render, so that the open event shows changes by others, and closes if they cancel it.
  const open = all.find(({ id }) => id === openId);
  // Creators can manage their own events without the permission. While the permissions are
  // undefined, the result is false for everyone else.
  const canManageEvent = (event: ServerEvent) =>
    event.creator.id === userId || Boolean(permissions?.canManageEvents);
  // Requests the opposite of what the rendered event says, so an `isInterested` of false sends
  // true. The id passed as `changed` lets isBusyWith and getErrorFor answer for this one event,
  // although all events share one action state.
  const toggleInterest = ({ id, isInterested }: ServerEvent) => {
    const change = () => setInterest(id, !isInterested);
    void run({ errorText: 'Could not update interest.', changed: id }, change);
  };
  const closeDetail = () => setOpenId(null);
  // Closes the whole modal as well, since it would otherwise stay in front of the channel.
  const goToChannel = (channelId: string) => {
    useNavigation.getState().showChannel(channelId);
    onClose();
  };
  // The confirmation and the detail view go first, which leaves an external event's host at the
  // list. A voice event with a channel continues to that channel.
  const afterStart = ({ locationType, channelId }: ServerEvent) => {
    setStartingId(null);
    closeDetail();
    if (locationType === 'Voice' && channelId) goToChannel(channelId);
  };
  // An error shows under the list while no detail view is open. An open view gets the error of its
  // own event instead.
  return (
    <>
      <Dialog
        title={
          <>
            <CalendarDays />
            {all.length === 0 ? 'Events' : formatCount(all.length, 'Event')}
          </>
        }
        className={styles.events}
        onClose={onClose}
        end={
          <>
            {permissions?.canCreate && (
              <Button kind="warm" size="small" onClick={() => setAbove({ kind: 'wizard' })}>
                <Plus className="icon-small" />
                Create Event
              </Button>
            )}
            <IconButton label="Close" onClick={onClose}>
              <X />
            </IconButton>
          </>
        }
      >
        <Loaded
          from={{ ...known, reload: events.reload }}
          loading={<p role="status">Loading events…</p>}
          empty={
            <EmptyHint
              emoji="🗓️"
              text={
                <>
                  <b>There are no upcoming events.</b>
                  <br />
                  Schedule an event for any planned activity in your server.
                </>
              }
            />
          }
        >
          {planned => (
            <div className={styles.list} style={{ '--server': server.iconColor || SERVER_COLOR }}>
              {planned.map(event => (
                <EventCard
                  key={event.id}
                  event={event}
                  canManage={canManageEvent(event)}
                  busyInterest={isBusyWith(event.id)}
                  onOpen={() => setOpenId(event.id)}
                  onToggleInterest={() => toggleInterest(event)}
                  onShare={() => setAbove({ kind: 'share', event })}
                  onGoToChannel={goToChannel}
                />
              ))}
            </div>
          )}
        </Loaded>
        {!open && error && <Outcome text={error} isError />}
      </Dialog>
      {open && (
        <EventDetail
          event={open}
          canManage={canManageEvent(open)}
          busyInterest={isBusyWith(open.id)}
          error={getErrorFor(open.id)}
          onClose={closeDetail}
          onToggleInterest={() => toggleInterest(open)}
          onStart={() => setStartingId(open.id)}
          onEdit={() => {
            // `open` is a constant of this render, so it still holds the event for the wizard
            // after the id is cleared.
            closeDetail();
            // With `existing` set, a successful save just closes the wizard instead of opening the
            // share dialog.
            setAbove({ kind: 'wizard', existing: open });
          }}
        />
      )}
      {open && open.id === startingId && (
        <StartEventConfirm event={open} onCancel={() => setStartingId(null)} onStarted={afterStart} />
      )}
      {above?.kind === 'wizard' && (
        <EventWizard
          serverId={server.id}
          voiceChannels={voiceChannels}
          existing={above.existing}
          onCancel={() => setAbove(null)}
          onCreated={event => setAbove(above.existing ? null : { kind: 'share', event })}
        />
      )}
      {above?.kind === 'share' && <EventShareDialog event={above.event} onClose={() => setAbove(null)} />}
    </>
  );
}
