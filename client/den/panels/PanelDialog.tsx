import { X } from 'lucide-react';
import type { ReactNode } from 'react';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { Dialog } from '#ui/layers/Dialog.tsx';
import styles from './panelDialog.module.css';

type PanelDialogProps = {
  /** Names the object in the room that opened the dialog. Shown above the title. */
  readonly overline: string;
  readonly title: string;
  /** Accessible name of the dialog. */
  readonly label: string;
  readonly intro: string;
  readonly closeLabel: string;
  readonly className?: string;
  readonly above?: ReactNode;
  onClose(): void;
  readonly children: ReactNode;
};

/** A dialog that an object in a den opens. The room stays visible behind it. */
export function PanelDialog(props: PanelDialogProps) {
  const { intro, closeLabel, className, onClose, children, ...dialog } = props;
  return (
    <Dialog
      {...dialog}
      className={joinClasses(styles.panel, className)}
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
