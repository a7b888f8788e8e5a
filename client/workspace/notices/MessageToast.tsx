/*
 * Shows one message from the toast store and takes it away again by setting the store to null,
 * either through a timer or through the Dismiss button.
 */
import { Info, X } from 'lucide-react';
import { useEffect } from 'react';
import { showToast, type ToastMessage } from '#core/notifications/toastMessage.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Toast } from '#ui/notices/Toast.tsx';
import styles from './notices.module.css';

const DURATION_MS = 12_000;

/** A toast that closes by itself. */
export function MessageToast({ news: { title, text } }: { news: ToastMessage }) {
  // The empty dependency list starts the countdown once per mount, so later renders don't prolong
  // it. Clearing it on unmount keeps an old timer from removing a newer message.
  useEffect(() => {
    const timer = setTimeout(showToast, DURATION_MS, null);
    return () => clearTimeout(timer);
  }, []);
  return (
    <Toast
      picture={
        <span className={styles.sign} aria-hidden="true">
          <Info />
        </span>
      }
      title={title}
      text={text}
      durationMs={DURATION_MS}
      end={
        <IconButton label="Dismiss" onClick={() => showToast(null)}>
          <X />
        </IconButton>
      }
    />
  );
}
