import type { ReactNode } from 'react';
import { Button } from '../controls/Button.tsx';
import { OutcomeLine } from '../notices/OutcomeLine.tsx';
import { Dialog } from './Dialog.tsx';

type ConfirmDialogProps = {
  title: ReactNode;
  /** What the main button says. */
  confirm: string;
  cancel?: string;
  /** For what cannot be taken back. */
  danger?: boolean;
  /** What the main button says while the work is under way. The dialog then stays. */
  busy?: string | false;
  /** Why it failed. */
  error?: string;
  onConfirm(): void;
  onClose(): void;
  children?: ReactNode;
};

/** Asks before something is done. The owner closes it when the work is done, or gives it the error. */
export function ConfirmDialog(props: ConfirmDialogProps) {
  const { title, confirm, cancel = 'Cancel', danger, busy, error, onConfirm, onClose, children } = props;
  return (
    <Dialog
      title={title}
      onClose={onClose}
      busy={Boolean(busy)}
      actions={
        <>
          <Button kind="quiet" onClick={onClose} disabled={Boolean(busy)}>
            {cancel}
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
