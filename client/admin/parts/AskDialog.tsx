import { useId, useRef, useState } from 'react';
import { TOLD_HERE_ONLY, useAction } from '#core/asking/useAction.ts';
import { tellLateFailure } from '#core/notifications/news.ts';
import { Failure, failureText, fateOf } from '#core/requests/failure.ts';
import { useEdit } from '#parts/forms/useEdit.ts';
import { Button } from '#ui/controls/Button.tsx';
import { CheckBox } from '#ui/controls/CheckBox.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { Outcome } from '#ui/notices/Outcome.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';

/** A change that the owner has to confirm. */
export type ConfirmRequest = {
  readonly title: string;
  readonly body: string;
  /** Names what the question is about: a typed reason is kept for that alone. */
  readonly about?: string;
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

const NO_REASON = { reason: '' };

type AskDialogProps = {
  readonly ask: ConfirmRequest;
  /** Also when the dialog was closed meanwhile. */
  onFailure(failure: unknown): void;
  onClose(): void;
};

/** Confirms every change that the console makes. Escape closes it at any time; a change under way goes on. */
function AskDialog({ ask, onFailure, onClose }: AskDialogProps) {
  const bodyId = useId();
  const { fields, edit, reset, save } = useEdit(`reason ${ask.about} ${ask.title}`, NO_REASON, 'all');
  const { reason } = fields;
  const [isTicked, setIsTicked] = useState(false);
  const [typed, setTyped] = useState('');
  const { busy, error, run } = useAction();
  const isUnanswered = useRef(false);
  const isReady = (!ask.check || isTicked) && (ask.typed === undefined || typed === ask.typed);

  async function confirm() {
    const carryOut = () =>
      ask.run(reason.trim()).catch(failure => {
        // There is nothing left to change, since the press before has worked.
        if (isUnanswered.current && failure instanceof Failure && failure.status === 409) return;
        isUnanswered.current = fateOf(failure) === 'unknown';
        onFailure(failure);
        throw failure;
      });
    if (isReady && (await run({ deed: TOLD_HERE_ONLY }, () => save(carryOut)))) onClose();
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
          <Button
            kind="quiet"
            autoFocus
            disabled={busy}
            onClick={() => {
              reset();
              onClose();
            }}
          >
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
          onChange={event => edit({ reason: event.target.value })}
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

/**
 * The change that a tab asks about, and the dialog that asks. If it was closed before the change failed, the failure is
 * shown in its place, and in a toast once the tab is gone as well.
 */
export function useAsk() {
  const [ask, setAsk] = useState<ConfirmRequest | null>(null);
  const [late, setLate] = useState('');
  const open = useRef<ConfirmRequest | null>(null);
  const { isThere } = useAction();
  const show = (next: ConfirmRequest | null) => {
    open.current = next;
    setAsk(next);
  };
  const begin = (next: ConfirmRequest) => {
    setLate('');
    show(next);
  };
  if (!ask) return { ask: begin, dialog: late && <Outcome isError text={late} /> };
  const tellLate = (failure: unknown) => {
    const text = `${ask.title} ${failureText(failure)}`;
    if (!isThere()) tellLateFailure(`“${ask.label}”`, failure, text);
    else if (open.current !== ask) setLate(text);
  };
  const key = `${ask.title} ${ask.about}`;
  return {
    ask: begin,
    dialog: <AskDialog key={key} ask={ask} onFailure={tellLate} onClose={() => show(null)} />,
  };
}
