import { X } from 'lucide-react';
import type { ReactNode } from 'react';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { Dialog } from '#ui/layers/Dialog.tsx';
import styles from './kit.module.css';

type WatchModalProps = {
  label: string;
  /** Small texts above and below the label. */
  overline?: string;
  hint?: ReactNode;
  /** Result of the last action, shown beside the close button. */
  status?: ReactNode;
  onClose(): void;
  startsAtTop?: boolean;
  busy?: boolean;
  /** For a question or a short form. */
  compact?: boolean;
  /** For lists of titles. */
  wide?: boolean;
  actions?: ReactNode;
  onSubmit?(): void;
  className?: string;
  children: ReactNode;
};

/** The dialog of all Watch screens. Open while it is mounted. */
export function WatchModal(props: WatchModalProps) {
  const { label, overline, hint, status, compact, wide, className, busy, onClose, ...rest } = props;
  return (
    <Dialog
      {...rest}
      label={label}
      busy={busy}
      onClose={onClose}
      title={
        <>
          {overline && <span className={`overline ${styles.overline}`}>{overline}</span>}
          {label}
          {hint && <small className={styles.below}>{hint}</small>}
        </>
      }
      end={
        <>
          {status}
          <IconButton label="Close Watch" data-tip="Close" disabled={busy} onClick={onClose}>
            <X />
          </IconButton>
        </>
      }
      className={joinClasses(!compact && styles.modal, wide && styles.wide, className)}
    />
  );
}
