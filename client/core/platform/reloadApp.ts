import { getDesktopBridge } from './desktopBridge.ts';

/** If the page still runs after this long, the reload was blocked. */
const RELOAD_TIMEOUT_MS = 5_000;

let isReloading = false;

/** Reloads the page. If that fails, restarts the desktop app, because the next user must not see this page. */
export function reloadApp(): void {
  isReloading = true;
  const restart = () => getDesktopBridge().app?.restart();
  try {
    location.reload();
    setTimeout(restart, RELOAD_TIMEOUT_MS);
  } catch {
    restart();
  }
}

const lossy = new Set<() => boolean>();

/** True if something unsaved would be lost with the page. `reloadApp` doesn't ask about it. */
export const wouldLoseData = (): boolean => [...lossy].some(isLossy => isLossy());

function ask(event: BeforeUnloadEvent): void {
  if (!isReloading && !getDesktopBridge().app && wouldLoseData()) event.preventDefault();
}

/**
 * Makes the browser ask before the user closes or reloads the page, while `isLossy` returns true. The desktop app can't
 * show this question: its window would just not close. Returns a function that stops this.
 */
export function warnBeforeUnload(isLossy: () => boolean): () => void {
  lossy.add(isLossy);
  window.addEventListener('beforeunload', ask);
  return () => {
    lossy.delete(isLossy);
    if (lossy.size === 0) window.removeEventListener('beforeunload', ask);
  };
}
