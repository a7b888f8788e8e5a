/** What a second press means that came too soon: it was made for what the first one met, and does nothing. */
const TOO_SOON_MS = 500;

const resting = new Set<string>();

/**
 * For what the next press takes back, such as a vote. A second press before the answer, or right after it, does nothing;
 * later it takes back, as its label says by then. `what` names the change and what it is made to.
 */
export async function pressOnce(what: string, change: () => Promise<unknown>): Promise<void> {
  if (resting.has(what)) return;
  resting.add(what);
  try {
    await change();
  } finally {
    setTimeout(() => resting.delete(what), TOO_SOON_MS);
  }
}

/** The two presses of a double click lie this near to each other, in pixels. */
const NEAR = 6;

const ROWS = 'li, tr, article, section, [role="option"]';

/**
 * The second press of a double click does nothing where another row has moved under the mouse: whoever accepts one
 * request must not accept the next. Gives the function that ends it.
 */
export function ignoreStrayPresses(): () => void {
  let last: { readonly row: Element | null; readonly event: PointerEvent } | undefined;
  let isStray = false;

  const onPress = (event: PointerEvent) => {
    const row = event.target instanceof Element ? event.target.closest(ROWS) : null;
    isStray =
      row !== null &&
      last !== undefined &&
      last.row !== row &&
      event.timeStamp - last.event.timeStamp < TOO_SOON_MS &&
      Math.hypot(event.clientX - last.event.clientX, event.clientY - last.event.clientY) < NEAR;
    last = { row, event };
  };
  // Keys click, too, and have no place.
  const onClick = (event: MouseEvent) => {
    if (!isStray || event.detail === 0) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  const end = new AbortController();
  const options = { capture: true, signal: end.signal };
  window.addEventListener('pointerdown', onPress, options);
  window.addEventListener('click', onClick, options);
  return () => end.abort();
}
