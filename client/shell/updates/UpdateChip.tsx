import { Download } from 'lucide-react';
import { useEffect, useState } from 'react';
import type { UpdateStatus } from '#contract/desktop.ts';
import { desktopBridge } from '#core/platform/desktopBridge.ts';
import { Button } from '#ui/controls/Button.tsx';
import styles from './updates.module.css';

/** A newer version of the desktop application: it is on its way, or waits for a restart. */
export function UpdateChip() {
  const [status, setStatus] = useState<UpdateStatus | null>(null);
  const [isInstalling, setIsInstalling] = useState(false);

  useEffect(() => {
    const { updates } = desktopBridge();
    if (!updates) return;
    let isHeard = false;
    updates.status().then(last => {
      if (!isHeard) setStatus(last);
    }, console.error);
    return updates.onStatus(pushed => {
      isHeard = true;
      setStatus(pushed);
      setIsInstalling(false);
    });
  }, []);

  if (status?.state === 'downloaded') {
    const { version = '', message } = status;
    return (
      <span className={styles.chip} role="status" title={message ?? `Quorvel ${version} is ready`}>
        <Download className="icon-small" aria-hidden="true" />
        {message ? 'Update needs a retry' : `${version} ready`}
        <Button
          size="small"
          busy={isInstalling && 'Restarting…'}
          onClick={() => {
            setIsInstalling(true);
            desktopBridge()
              .updates?.install()
              .catch(() => setIsInstalling(false));
          }}
        >
          Update
        </Button>
      </span>
    );
  }
  return (
    status?.state === 'downloading' && (
      <span className={styles.chip} role="status">
        <Download className="icon-small" aria-hidden="true" />
        Downloading update…
      </span>
    )
  );
}
