import { useEffect, useRef, useState } from 'react';
import type { UpdateStatus } from '#contract/desktop.ts';
import { getDesktopBridge } from './desktopBridge.ts';

const FAILED = 'Update failed. Try again later.';

/** The status of the desktop app's update, and `install`, which restarts the app to install it. */
export function useAppUpdate() {
  const { updates } = getDesktopBridge();
  const [status, setStatus] = useState<UpdateStatus | null>(null);
  const [isInstalling, setIsInstalling] = useState(false);
  /** Why the last press did not lead to a restart. Cleared by the next status. */
  const [failure, setFailure] = useState('');
  const isPressed = useRef(false);

  useEffect(() => {
    if (!updates) return;
    let hasNewer = false;
    // A status that has arrived in the meantime is newer.
    updates.status().then(last => last && !hasNewer && setStatus(last), console.error);
    return updates.onStatus(pushed => {
      hasNewer = true;
      setStatus(pushed);
      setFailure(isPressed.current && pushed.state === 'error' ? (pushed.message ?? FAILED) : '');
      isPressed.current = false;
      setIsInstalling(false);
    });
  }, [updates]);

  const install = () => {
    isPressed.current = true;
    setIsInstalling(true);
    setFailure('');
    updates?.install().catch(() => {
      isPressed.current = false;
      setFailure(FAILED);
      setIsInstalling(false);
    });
  };
  return { status, setStatus, isInstalling, failure, install };
}
