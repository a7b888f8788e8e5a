/*
 * Shows the desktop update's progress or failure in a small chip, and offers a restart once the
 * download is complete. The button calls `restart` rather than `install`, so that `useRestart` can
 * first show its `question`.
 */
import { Download } from 'lucide-react';
import { useAppUpdate } from '#core/platform/useAppUpdate.ts';
import { useRestart } from '#settings/useRestart.tsx';
import { Button } from '#ui/controls/Button.tsx';
import styles from './updates.module.css';

/** Shows a new version of the desktop app while it downloads or waits for a restart. */
export default function UpdateChip() {
  const { status, isInstalling, failure, install } = useAppUpdate();
  const { restart, question } = useRestart(install);
  if (status?.state === 'downloaded') {
    // A downloaded update can carry a message, which becomes the tooltip and turns the text into a
    // retry notice. A `failure` replaces either text.
    const { version = '', message } = status;
    return (
      <span className={styles.chip} role="status" title={message ?? `Quorvel ${version} is ready`}>
        <Download className="icon-small" aria-hidden="true" />
        {failure || (message ? 'Update needs a retry' : `${version} ready`)}
        <Button size="small" busy={isInstalling && 'Restarting…'} onClick={restart}>
          Update
        </Button>
        {question}
      </span>
    );
  }
  // With no download and no failure, this is empty and no chip appears.
  const text = status?.state === 'downloading' ? 'Downloading update…' : failure;
  return (
    text && (
      <span className={styles.chip} role="status">
        <Download className="icon-small" aria-hidden="true" />
        {text}
      </span>
    )
  );
}
