import type { ReactNode } from 'react';
import { Button } from '../controls/Button.tsx';
import { Contained } from '../notices/Contained.tsx';
import { Dialog } from './Dialog.tsx';

type ContainedDialogProps = {
  /** What the dialog was opened with: with something else it gets another chance. */
  readonly record?: unknown;
  onClose(): void;
  readonly children: ReactNode;
};

/** A dialog, a menu or a large screen that takes nothing else with it when it cannot be drawn. */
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
        <p>The rest of Quorvel still works.</p>
      </Dialog>
    }
  >
    {children}
  </Contained>
);
