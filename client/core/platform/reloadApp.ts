import { desktopBridge } from './desktopBridge.ts';

/** A page that still stands after this long was not let go. */
const GONE_WITHIN_MS = 5_000;

/** Begins the page afresh. Where that fails, the desktop program starts again: the next person must not see this page. */
export function reloadApp(): void {
  const restart = () => desktopBridge().app?.restart();
  try {
    location.reload();
    setTimeout(restart, GONE_WITHIN_MS);
  } catch {
    restart();
  }
}
