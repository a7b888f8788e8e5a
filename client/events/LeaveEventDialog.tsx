import { useState } from 'react';
import { ignoreFailure } from '#core/async.ts';
import type { DialogProps } from '#core/navigation/screens.ts';
import { useEvents } from '#core/servers/events.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { leaveVoiceChannel } from '#voice/channel/leaveVoice.ts';
import { EventFacts } from './EventFacts.tsx';

type LeaveEventDialogProps = DialogProps['leaveEvent'] & { onClose(): void };

/** Whoever leaves the channel of an event that they may end is asked whether it is over for everybody. */
export default function LeaveEventDialog({ event, onClose }: LeaveEventDialogProps) {
  const [isEnding, setEnding] = useState(false);
  const leave = () => {
    onClose();
    void leaveVoiceChannel();
  };
  const endAndLeave = async () => {
    setEnding(true);
    await ignoreFailure(useEvents.getState().end(event.id), 'the user wants to leave all the same');
    leave();
  };
  return (
    <Dialog
      title="Leave event channel?"
      busy={isEnding}
      onClose={onClose}
      actions={
        <>
          <Button kind="quiet" disabled={isEnding} onClick={onClose}>
            Cancel
          </Button>
          <Button disabled={isEnding} onClick={leave}>
            Just Leave
          </Button>
          <Button kind="danger" busy={isEnding && 'Ending…'} onClick={endAndLeave}>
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
