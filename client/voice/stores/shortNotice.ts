const SHOWN_FOR_MS = 6_000;

/** Shows a text for a while, in place of the one before. Without a text it takes the last one away. */
export function shortNotice(show: (text: string | null) => void) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  return (text: string | null): void => {
    clearTimeout(timer);
    show(text);
    if (text !== null) timer = setTimeout(show, SHOWN_FOR_MS, null);
  };
}
