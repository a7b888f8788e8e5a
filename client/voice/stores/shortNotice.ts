import { debounce } from '#core/async.ts';

/** A short text for the user. The kind `muted` says that they are muted, and disappears when they unmute. */
export type Notice = { readonly text: string; readonly kind?: 'muted' };

/** How long notices of a talk are shown, also those of views, by `usePassing`. */
export const SHOWN_FOR_MS = 6_000;

/** Shows a notice for a while, in place of the one before. Without a text it takes the last one away. */
export function shortNotice(show: (notice: Notice | null) => void) {
  const hide = debounce(show, SHOWN_FOR_MS);
  return (text: string | null, kind?: Notice['kind']): void => {
    show(text === null ? null : { text, kind });
    hide(null);
  };
}
