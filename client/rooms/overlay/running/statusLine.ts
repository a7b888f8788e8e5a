const SHOWN_MS = 5_000;

/** What goes on until something else happens, and so stays on screen. */
const LASTING = /^(joining|connecting|reconnecting)|unavailable|rendering stopped/i;

/** The room's status line. What has only happened goes after a while. */
export function createStatusLine(show: (text: string) => void) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  return {
    tell(text: string, isLasting = LASTING.test(text)) {
      clearTimeout(timer);
      show(text);
      if (text && !isLasting) timer = setTimeout(show, SHOWN_MS, '');
    },
    stop: () => clearTimeout(timer),
  };
}

export const isErrorText = (text: string): boolean => /could not|failed|error/i.test(text);
