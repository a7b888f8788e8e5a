import { debounce } from '#core/async.ts';

/** How long notices about a talk are shown. Views use this too, through `useTemporary`. */
export const SHOWN_FOR_MS = 6_000;

/** Returns a function that shows a short text for a while, in place of the previous one. Pass null to hide it. */
export function createShortNotice(show: (text: string | null) => void) {
  const hide = debounce(show, SHOWN_FOR_MS);
  return (text: string | null): void => {
    show(text);
    hide(null);
  };
}
