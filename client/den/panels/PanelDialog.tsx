import { X } from 'lucide-react';
import type { ReactNode } from 'react';
import { classes } from '#ui/classes.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import styles from './panelDialog.module.css';

type PanelDialogProps = {
  /** The thing in the room that was opened. */
  readonly over: string;
  readonly title: string;
  /** Its name for assistive technology. */
  readonly label: string;
  readonly intro: string;
  readonly closeLabel: string;
  readonly className?: string;
  readonly above?: ReactNode;
  onClose(): void;
  readonly children: ReactNode;
};

/** What a thing in a den opens. The room stays in sight behind it. */
export function PanelDialog(props: PanelDialogProps) {
  const { intro, closeLabel, className, onClose, children, ...dialog } = props;
  return (
    <Dialog
      {...dialog}
      className={classes(styles.panel, className)}
      onClose={onClose}
      end={
        <IconButton label={closeLabel} autoFocus onClick={onClose}>
          <X />
        </IconButton>
      }
    >
      <p>{intro}</p>
      {children}
    </Dialog>
  );
}
