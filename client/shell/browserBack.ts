import { combineStops } from '#core/listeners.ts';
import { emitWindowEvent } from '#core/page/windowEvents.ts';

/** The state of the spare entry in the browser's history. */
const SPARE = 'quorvel:spare';

/** The way forward takes no longer than this, also on a busy page. */
const STUCK_MS = 1_000;

/**
 * The back button of a browser takes a page away. This adds a spare history entry, so that the button steps back inside the
 * app, and leaves it only where there is no step back. Gives the function that ends it.
 */
export function subscribeBrowserBack(): () => void {
  /** Set while the way forward is being taken. */
  let again: ReturnType<typeof setTimeout> | undefined;
  // Only at somebody's own press or key: browsers pass over what a page adds to its history by itself.
  const addSpare = ({ isTrusted }: Event) => {
    // The key for "Back" is one, too. Pressed again in a hurry, it would take away the way forward.
    if (isTrusted && !again && history.state !== SPARE) history.pushState(SPARE, '');
  };
  const onBack = () => {
    clearTimeout(again);
    again = undefined;
    // That was the way forward again.
    if (history.state === SPARE) return;
    if (emitWindowEvent('quorvel:back')) return history.back();
    // A new entry would be passed over, and the next press would lead out.
    history.forward();
    // A second press that came before this has undone it.
    again = setTimeout(() => {
      again = undefined;
      history.forward();
    }, STUCK_MS);
  };
  window.addEventListener('popstate', onBack);
  document.addEventListener('click', addSpare, true);
  document.addEventListener('keydown', addSpare, true);
  return combineStops([
    () => clearTimeout(again),
    () => window.removeEventListener('popstate', onBack),
    () => document.removeEventListener('click', addSpare, true),
    () => document.removeEventListener('keydown', addSpare, true),
  ]);
}
