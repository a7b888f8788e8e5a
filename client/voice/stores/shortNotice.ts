import { debounce } from '#core/async.ts';

/** A short text for the user. A `muted` notice says that they are muted, and disappears when they unmute. */
export type Notice = { readonly text: string; readonly kind?: 'muted' };

/** How long notices about a talk are shown. Views use this too, through `useTemporary`. */
export const SHOWN_FOR_MS = 6_000;

/** Returns a function that shows a notice for a while, in place of the previous one. Pass null to hide it. */
export function createShortNotice(show: (notice: Notice | null) => void) {
  const hide = debounce(show, SHOWN_FOR_MS);
  return (text: string | null, kind?: Notice['kind']): void => {
    show(text === null ? null : { text, kind });
    hide(null);
  };
}
