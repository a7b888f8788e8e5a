import { Play, X } from 'lucide-react';
import { useState } from 'react';
import type { ServerEvent } from '#contract/places/events.ts';
import { errorText } from '#core/errorText.ts';
import { useEvents } from '#core/servers/events.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { EventPreview } from './EventSummary.tsx';

type StartEventConfirmProps = {
  event: ServerEvent;
  onCancel(): void;
  onStarted(event: ServerEvent): void;
};

/** Shows once more what is about to start for everybody. */
export function StartEventConfirm({ event, onCancel, onStarted }: StartEventConfirmProps) {
  const [isStarting, setStarting] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const start = async () => {
    setStarting(true);
    setError(null);
    try {
      onStarted(await useEvents.getState().start(event.id));
    } catch (failure) {
      setError(errorText(failure, 'Could not start the event.'));
      setStarting(false);
    }
  };
  return (
    <Dialog
      title={event.name}
      busy={isStarting}
      onClose={onCancel}
      end={
        <IconButton label="Close" disabled={isStarting} onClick={onCancel}>
          <X />
        </IconButton>
      }
      actions={
        <Button kind="primary" busy={isStarting && 'Starting…'} onClick={start}>
          <Play className="icon-small" />
          Start Event
        </Button>
      }
    >
      <p>You are about to start this event</p>
      <EventPreview event={event} />
      {error && <OutcomeLine isError text={error} />}
    </Dialog>
  );
}
