import { useId, useState } from 'react';
import { useAction } from '#core/actions/useAction.ts';
import { Button } from '#ui/controls/Button.tsx';
import { CheckBox } from '#ui/controls/CheckBox.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';

/** A change that the owner has to confirm. */
export type ConfirmRequest = {
  readonly title: string;
  readonly body: string;
  readonly label: string;
  /** Makes the change. The reason is empty if none was typed. */
  readonly run: (reason: string) => Promise<unknown>;
  /** Shows a field for a reason, which is kept in the audit log. */
  readonly reason?: boolean;
  /** Label of a check box that must be ticked first. */
  readonly check?: string;
  /** Text that must be typed first, such as the server's name. */
  readonly typed?: string;
  /** False if the change can be undone. */
  readonly danger?: boolean;
};

type AskDialogProps = {
  readonly ask: ConfirmRequest;
  onClose(): void;
};

/**
 * Asks the owner to confirm a change. Escape always closes the dialog, but doesn't stop a change that is already running.
 */
function AskDialog({ ask, onClose }: AskDialogProps) {
  const bodyId = useId();
  const [reason, setReason] = useState('');
  const [isTicked, setIsTicked] = useState(false);
  const [typed, setTyped] = useState('');
  const { busy, error, run } = useAction();
  const isReady = (!ask.check || isTicked) && (ask.typed === undefined || typed === ask.typed);

  const confirm = async () => {
    if (isReady && (await run({ errorText: 'Something went wrong.' }, () => ask.run(reason.trim()))))
      onClose();
  };
  return (
    <Dialog
      isAlert
      title={ask.title}
      describedBy={bodyId}
      onClose={onClose}
      onSubmit={confirm}
      actions={
        <>
          <Button kind="quiet" autoFocus disabled={busy} onClick={onClose}>
            Cancel
          </Button>
          <Button
            type="submit"
            kind={ask.danger === false ? 'primary' : 'danger'}
            disabled={!isReady}
            busy={busy && ask.label}
          >
            {ask.label}
          </Button>
        </>
      }
    >
      <p id={bodyId}>{ask.body}</p>
      {ask.reason && (
        <Field
          label="Reason (kept in the audit log)"
          maxLength={300}
          value={reason}
          onChange={event => setReason(event.target.value)}
        />
      )}
      {ask.check && <CheckBox checked={isTicked} onChange={setIsTicked} label={ask.check} />}
      {ask.typed !== undefined && (
        <Field
          label={
            <>
              Type <b>{ask.typed}</b> to confirm
            </>
          }
          autoComplete="off"
          spellCheck={false}
          value={typed}
          onChange={event => setTyped(event.target.value)}
        />
      )}
      {error && <OutcomeLine isError text={error} />}
    </Dialog>
  );
}

/** Asks the owner to confirm the changes of a tab, which renders `dialog`. */
export function useConfirm() {
  const [ask, setAsk] = useState<ConfirmRequest | null>(null);
  return { ask: setAsk, dialog: ask && <AskDialog key={ask.title} ask={ask} onClose={() => setAsk(null)} /> };
}
