import { combineStops } from '#core/listeners.ts';
import { emitWindowEvent } from '#core/page/windowEvents.ts';

/** The state of the spare entry in the browser's history. */
const SPARE = 'quorvel:spare';

/** The number of the mouse's own Back button in pointer events. */
const MOUSE_BACK = 3;

/** Going forward takes no longer than this, even on a busy page. */
const MAX_FORWARD_MS = 1_000;

/**
 * Makes the browser's back button go back inside the app, by adding a spare history entry. The button leaves the page only
 * if there is nothing to go back to. Returns a function that stops this.
 */
export function subscribeBrowserBack(): () => void {
  /** Set after the back button was pressed, until the page has gone forward again. */
  let retryTimer: ReturnType<typeof setTimeout> | undefined;
  // Add the spare entry only after a real click or key press, because browsers skip history entries
  // that a page adds by itself.
  const addSpare = ({ isTrusted }: Event) => {
    // Don't add an entry while the page goes forward again, because that would delete the entry to go forward to. The
    // keyboard's Back key is a key press, too.
    if (isTrusted && !retryTimer && history.state !== SPARE) history.pushState(SPARE, '');
  };
  const onBack = () => {
    clearTimeout(retryTimer);
    retryTimer = undefined;
    // The page has gone forward again.
    if (history.state === SPARE) return;
    if (emitWindowEvent('quorvel:back')) return history.back();
    // Returns to the spare entry. Browsers would skip a new one, and the next press would leave the page.
    history.forward();
    // Tries again, because a second press may have cancelled the first try.
    retryTimer = setTimeout(() => {
      retryTimer = undefined;
      history.forward();
    }, MAX_FORWARD_MS);
  };
  // A panel would close when this button is pressed, and going back would then also leave the screen behind it.
  const hidePress = (event: PointerEvent) => {
    if (event.button === MOUSE_BACK) event.stopPropagation();
  };
  window.addEventListener('popstate', onBack);
  window.addEventListener('pointerdown', hidePress, true);
  document.addEventListener('click', addSpare, true);
  document.addEventListener('keydown', addSpare, true);
  return combineStops([
    () => clearTimeout(retryTimer),
    () => window.removeEventListener('popstate', onBack),
    () => window.removeEventListener('pointerdown', hidePress, true),
    () => document.removeEventListener('click', addSpare, true),
    () => document.removeEventListener('keydown', addSpare, true),
  ]);
}
