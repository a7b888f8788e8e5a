import { Download } from 'lucide-react';
import { useEffect, useState } from 'react';
import { desktopBridge } from '#core/platform/desktopBridge.ts';
import { Button } from '#ui/controls/Button.tsx';
import styles from './updates.module.css';

type Ready = { readonly version: string /** The last attempt did not install. */; readonly message?: string };

/** A newer version of the desktop application: it is on its way, or waits for a restart. */
export function UpdateChip() {
  const [isDownloading, setIsDownloading] = useState(false);
  const [ready, setReady] = useState<Ready | null>(null);
  const [isInstalling, setIsInstalling] = useState(false);

  useEffect(() => {
    const { updates } = desktopBridge();
    if (!updates) return;
    updates.onAvailable(() => setIsDownloading(true));
    updates.onDownloaded(version => setReady(known => ({ ...known, version })));
    let isAnswered = false;
    updates.status().then(status => {
      if (isAnswered || !status) return;
      setIsDownloading(status.state === 'downloading');
      if (status.state === 'downloaded') setReady({ version: status.version ?? '', message: status.message });
    }, console.error);
    return updates.onStatus(({ state, version = '', message }) => {
      isAnswered = true;
      if (state === 'downloaded') setReady({ version, message });
    });
  }, []);

  if (ready)
    return (
      <span
        className={styles.chip}
        role="status"
        title={ready.message ?? `Quorvel ${ready.version} is ready`}
      >
        <Download className="icon-small" aria-hidden="true" />
        {ready.message ? 'Update needs a retry' : `${ready.version} ready`}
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
  return (
    isDownloading && (
      <span className={styles.chip} role="status">
        <Download className="icon-small" aria-hidden="true" />
        Downloading update…
      </span>
    )
  );
}
