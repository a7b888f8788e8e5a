import { getDesktopBridge } from './desktopBridge.ts';

/** A page that still stands after this long was not let go. */
const GONE_WITHIN_MS = 5_000;

let isReloading = false;

/** Begins the page afresh. Where that fails, the desktop program starts again: the next person must not see this page. */
export function reloadApp(): void {
  isReloading = true;
  const restart = () => getDesktopBridge().app?.restart();
  try {
    location.reload();
    setTimeout(restart, GONE_WITHIN_MS);
  } catch {
    restart();
  }
}

const lossy = new Set<() => boolean>();

/** Whether something would be gone with the page. `reloadApp` asks nobody. */
export const wouldLoseData = (): boolean => [...lossy].some(isLossy => isLossy());

function ask(event: BeforeUnloadEvent): void {
  if (!isReloading && !getDesktopBridge().app && wouldLoseData()) event.preventDefault();
}

/**
 * Lets the browser ask before somebody closes or reloads a page with something to lose. The desktop program has no such
 * question: there the window would just refuse to go. Gives its end.
 */
export function warnBeforeUnload(isLossy: () => boolean): () => void {
  lossy.add(isLossy);
  window.addEventListener('beforeunload', ask);
  return () => {
    lossy.delete(isLossy);
    if (lossy.size === 0) window.removeEventListener('beforeunload', ask);
  };
}
