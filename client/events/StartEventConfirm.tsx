/*
 * Asks for a last confirmation and then starts the event. The request runs through useAction,
 * which supplies the busy state and the error text shown in the dialog. On success the started
 * event goes to the parent, which decides what closes and where the user goes.
 */
import { Play, X } from 'lucide-react';
import type { ServerEvent } from '#contract/places/events.ts';
import { useAction } from '#core/actions/useAction.ts';
import { startEvent } from '#core/servers/events.ts';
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

/** Shows a summary of the event before it starts for everyone. */
export function StartEventConfirm({ event, onCancel, onStarted }: StartEventConfirmProps) {
  const { busy, error, isMounted, run } = useAction();
  const start = () =>
    run({ errorText: 'Could not start the event.' }, async () => {
      // If this rejects, the next line is skipped, so the dialog stays open and can show the
      // error.
      const started = await startEvent(event.id);
      // Passes on the event from the response, not the prop from before the start. The parent is
      // not called if the dialog has gone in the meantime.
      if (isMounted()) onStarted(started);
    });
  return (
    <Dialog
      title={event.name}
      busy={busy}
      onClose={onCancel}
      end={
        <IconButton label="Close" disabled={busy} onClick={onCancel}>
          <X />
        </IconButton>
      }
      actions={
        <Button kind="primary" busy={busy && 'Starting…'} onClick={start}>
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
