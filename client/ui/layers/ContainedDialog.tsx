import type { ReactNode } from 'react';
import { Button } from '../controls/Button.tsx';
import { Contained } from '../notices/Contained.tsx';
import { Dialog } from './Dialog.tsx';

type ContainedDialogProps = {
  /** The data that the dialog shows. After an error, the dialog renders again when this data changes. */
  readonly record?: unknown;
  onClose(): void;
  readonly children: ReactNode;
};

/**
 * Error boundary for a dialog, menu or large screen. If rendering fails, only this part shows an error, and the rest
 * of the page keeps working.
 */
export const ContainedDialog = ({ record, onClose, children }: ContainedDialogProps) => (
  <Contained
    record={record}
    instead={
      <Dialog
        title="Something went wrong here"
        isAlert
        onClose={onClose}
        actions={
          <Button kind="primary" onClick={onClose}>
            Close
          </Button>
        }
      >
        <p>Close this and try again. The rest of Quorvel still works.</p>
      </Dialog>
    }
  >
    {children}
  </Contained>
);
