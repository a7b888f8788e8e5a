/*
 * Offers three ways out of a live event's channel: stay, leave, or leave and end the event. The
 * dialog is closed before either request is made, so a failure to end the event is reported
 * through the voice store's notice.
 */
import type { ScreenProps } from '#core/navigation/screens.ts';
import { isRefused } from '#core/requests/failure.ts';
import { endEvent } from '#core/servers/events.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { useVoice } from '#voice/stores/voice.ts';
import { EventFacts } from './EventFacts.tsx';

type LeaveEventScreenProps = ScreenProps['leaveEvent'];

/** Shown when someone leaves the channel of an event that they can end. Asks whether to end it for everyone. */
export default function LeaveEventDialog({ event, onClose }: LeaveEventScreenProps) {
  // Neither awaited nor caught here, so the dialog closes at once.
  const leave = () => {
    onClose();
    void useVoice.getState().leave();
  };
  // Leaves without waiting for the event to end. A refusal means that the event was not ended,
  // while after other failures the outcome is unknown, hence the two wordings.
  const endAndLeave = () => {
    leave();
    endEvent(event.id).catch(failure => {
      const notice = isRefused(failure)
        ? `Could not end “${event.name}”. Try again in Events.`
        : `“${event.name}” may still be live. Check in Events.`;
      useVoice.getState().showNotice(notice);
    });
  };
  return (
    <Dialog
      title="Leave event channel?"
      onClose={onClose}
      actions={
        <>
          <Button kind="quiet" onClick={onClose}>
            Cancel
          </Button>
          <Button onClick={leave}>Just Leave</Button>
          <Button kind="danger" onClick={endAndLeave}>
            End Event & Leave
          </Button>
        </>
      }
    >
      <p>
        The event <b>{event.name}</b> is live in this channel. Do you want to end it for everyone, or just
        leave?
      </p>
      <div className="card">
        <EventFacts event={event} />
      </div>
    </Dialog>
  );
}
