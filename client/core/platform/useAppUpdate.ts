import { useEffect, useState } from 'react';
import type { UpdateStatus } from '#contract/desktop.ts';
import { desktopBridge } from './desktopBridge.ts';

/** How the desktop program's update stands, and the press that restarts into it. */
export function useAppUpdate() {
  const { updates } = desktopBridge();
  const [status, setStatus] = useState<UpdateStatus | null>(null);
  const [isInstalling, setIsInstalling] = useState(false);

  useEffect(() => {
    if (!updates) return;
    let isHeard = false;
    // What has been pushed meanwhile is newer.
    updates.status().then(last => last && !isHeard && setStatus(last), console.error);
    return updates.onStatus(pushed => {
      isHeard = true;
      setStatus(pushed);
      setIsInstalling(false);
    });
  }, [updates]);

  const install = () => {
    setIsInstalling(true);
    updates?.install().catch(() => setIsInstalling(false));
  };
  return { status, setStatus, isInstalling, install };
}
