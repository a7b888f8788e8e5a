import { together } from '#core/listeners.ts';
import { raise } from '#core/windowEvents.ts';

/** The state of the spare entry in the browser's history. */
const SPARE = 'quorvel:spare';

/**
 * The back button of a browser takes a page away. This adds a spare history entry, so that the button steps back inside the
 * app, and leaves it only where there is no step back. Gives the function that ends it.
 */
export function hearBrowserBack(): () => void {
  // Only at somebody's own press or key: browsers pass over what a page adds to its history by itself.
  const addSpare = ({ isTrusted }: Event) => {
    if (isTrusted && history.state !== SPARE) history.pushState(SPARE, '');
  };
  const onBack = () => {
    // That was the way forward again.
    if (history.state === SPARE) return;
    if (raise('quorvel:back')) history.back();
    // A new entry would be passed over, and the next press would lead out.
    else history.forward();
  };
  window.addEventListener('popstate', onBack);
  document.addEventListener('click', addSpare, true);
  document.addEventListener('keydown', addSpare, true);
  return together([
    () => window.removeEventListener('popstate', onBack),
    () => document.removeEventListener('click', addSpare, true),
    () => document.removeEventListener('keydown', addSpare, true),
  ]);
}
