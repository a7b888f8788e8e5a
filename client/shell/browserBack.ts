import { together } from '#core/listeners.ts';
import { raise } from '#core/windowEvents.ts';

/** The state of the spare entry in the browser's history. */
const SPARE = 'quorvel:spare';

/**
 * The back button of a phone's browser takes a page away. This adds a spare history entry, so that the button steps back
 * inside the app, and leaves it only where there is no step back. Gives the function that ends it.
 */
export function hearBrowserBack(): () => void {
  const addSpare = () => {
    if (history.state !== SPARE) history.pushState(SPARE, '');
  };
  const onBack = () => {
    if (raise('quorvel:back')) history.back();
    else addSpare();
  };
  addSpare();
  window.addEventListener('popstate', onBack);
  // The way out may have led nowhere: while the user goes on in here, it is needed again.
  document.addEventListener('click', addSpare, true);
  return together([
    () => window.removeEventListener('popstate', onBack),
    () => document.removeEventListener('click', addSpare, true),
  ]);
}
