import { debounce } from '#core/async.ts';

/** How long notices of a talk are shown, also those of views, by `usePassing`. */
export const SHOWN_FOR_MS = 6_000;

/** Shows a text for a while, in place of the one before. Without a text it takes the last one away. */
export function shortNotice(show: (text: string | null) => void) {
  const hide = debounce(show, SHOWN_FOR_MS);
  return (text: string | null): void => {
    show(text);
    hide(null);
  };
}
