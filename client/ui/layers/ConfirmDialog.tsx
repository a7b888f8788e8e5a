import type { ReactNode } from 'react';
import { Button } from '../controls/Button.tsx';
import { OutcomeLine } from '../notices/OutcomeLine.tsx';
import { Dialog } from './Dialog.tsx';

type ConfirmDialogProps = {
  title: ReactNode;
  /** Text of the main button. */
  confirm: string;
  /** For actions that can't be undone. */
  danger?: boolean;
  /** Text of the main button while the action is running. The dialog stays open until it is done. */
  busy?: string | false;
  error?: string;
  onConfirm(): void;
  onClose(): void;
  children?: ReactNode;
};

/** Asks the user to confirm an action. The parent component closes the dialog when the action is done, or sets `error`. */
export function ConfirmDialog(props: ConfirmDialogProps) {
  const { title, confirm, danger, busy, error, onConfirm, onClose, children } = props;
  return (
    <Dialog
      title={title}
      onClose={onClose}
      busy={Boolean(busy)}
      actions={
        <>
          <Button kind="quiet" onClick={onClose} disabled={Boolean(busy)}>
            Cancel
          </Button>
          <Button kind={danger ? 'danger' : 'primary'} busy={busy} onClick={onConfirm}>
            {confirm}
          </Button>
        </>
      }
    >
      {typeof children === 'string' ? <p>{children}</p> : children}
      {error && <OutcomeLine isError text={error} />}
    </Dialog>
  );
}
