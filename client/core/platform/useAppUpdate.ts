import { useEffect, useRef, useState } from 'react';
import type { UpdateStatus } from '#contract/desktop.ts';
import { getDesktopBridge } from './desktopBridge.ts';

const FAILED = 'Update failed. Try again later.';

/** How the desktop program's update stands, and the press that restarts into it. */
export function useAppUpdate() {
  const { updates } = getDesktopBridge();
  const [status, setStatus] = useState<UpdateStatus | null>(null);
  const [isInstalling, setIsInstalling] = useState(false);
  /** Why the last press did not lead to a restart, until there is other news. */
  const [failure, setFailure] = useState('');
  const isPressed = useRef(false);

  useEffect(() => {
    if (!updates) return;
    let isHeard = false;
    // What has been pushed meanwhile is newer.
    updates.status().then(last => last && !isHeard && setStatus(last), console.error);
    return updates.onStatus(pushed => {
      isHeard = true;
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
