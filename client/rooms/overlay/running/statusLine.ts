const SHOWN_MS = 5_000;

/** These states last until something else happens, so their text doesn't disappear after a few seconds. */
const LASTING = /^(joining|connecting|reconnecting)|unavailable|rendering stopped/i;

/** Creates the room's status line. Texts about a single event disappear after a few seconds. */
export function createStatusLine(show: (text: string) => void) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  return {
    update(text: string, isLasting = LASTING.test(text)) {
      clearTimeout(timer);
      show(text);
      if (text && !isLasting) timer = setTimeout(show, SHOWN_MS, '');
    },
    stop: () => clearTimeout(timer),
  };
}

export const isErrorText = (text: string): boolean => /could not|failed|error/i.test(text);
