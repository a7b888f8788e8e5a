import { useId, useState } from 'react';
import { Button } from '#ui/controls/Button.tsx';
import { CheckBox } from '#ui/controls/CheckBox.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { adminErrorText } from '../words/formats.ts';

/** A change that waits for the owner's word. */
export type ConfirmRequest = {
  readonly title: string;
  readonly body: string;
  /** What the confirming button says. */
  readonly label: string;
  /** The change itself. It is told the reason that was given, if any. */
  readonly run: (reason: string) => Promise<unknown>;
  /** Asks for a reason, which is kept in the audit log. */
  readonly reason?: boolean;
  /** Must be ticked. */
  readonly check?: string;
  /** Must be typed. */
  readonly typed?: string;
  /** False for what can be taken back. */
  readonly danger?: boolean;
};

type AskDialogProps = { readonly ask: ConfirmRequest; onClose(): void };

/** Stands before every change that the console makes. Escape closes it at any time; what runs then goes on. */
export function AskDialog({ ask, onClose }: AskDialogProps) {
  const bodyId = useId();
  const [reason, setReason] = useState('');
  const [isTicked, setIsTicked] = useState(false);
  const [typed, setTyped] = useState('');
  const [isBusy, setIsBusy] = useState(false);
  const [error, setError] = useState('');
  const isReady = (!ask.check || isTicked) && (ask.typed === undefined || typed === ask.typed);

  async function confirm() {
    if (isBusy || !isReady) return;
    setIsBusy(true);
    setError('');
    try {
      await ask.run(reason.trim());
      onClose();
    } catch (failure) {
      setError(adminErrorText(failure));
      setIsBusy(false);
    }
  }
  return (
    <Dialog
      isAlert
      title={ask.title}
      describedBy={bodyId}
      onClose={onClose}
      onSubmit={confirm}
      actions={
        <>
          <Button kind="quiet" autoFocus disabled={isBusy} onClick={onClose}>
            Cancel
          </Button>
          <Button
            type="submit"
            kind={ask.danger === false ? 'primary' : 'danger'}
            disabled={!isReady}
            busy={isBusy && ask.label}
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
      {error && (
        <p className="hint error" role="alert">
          {error}
        </p>
      )}
    </Dialog>
  );
}

/** The change that a tab asks about, and the dialog that asks. */
export function useAsk() {
  const [ask, setAsk] = useState<ConfirmRequest | null>(null);
  return { ask: setAsk, dialog: ask && <AskDialog ask={ask} onClose={() => setAsk(null)} /> };
}
