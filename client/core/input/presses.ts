import { ignoreEvent, logIgnored } from './ignoreEvent.ts';

/** A second press within this time was meant for something that the first one has already changed, so it is ignored. */
export const TOO_SOON_MS = 500;

const resting = new Set<string>();

/**
 * For changes that a second press would undo, such as a vote, or repeat, such as an invite. Ignores a second press until
 * shortly after the server has answered the first. `what` identifies the change and its target.
 */
export async function pressOnce(what: string, change: () => Promise<unknown>): Promise<void> {
  if (resting.has(what)) return logIgnored(`"${what}"`, 'it was pressed a moment ago');
  resting.add(what);
  try {
    await change();
  } finally {
    setTimeout(() => resting.delete(what), TOO_SOON_MS);
  }
}

/** Maximum distance between the two presses of a double click, in pixels. */
const NEAR = { mouse: 6, finger: 20 };

/** Switches, such as the one for the microphone. They can be switched back immediately, although their label has changed. */
export const TOGGLES = '[aria-pressed], [data-toggle], [role="switch"], [type="checkbox"]';

const getControl = (target: EventTarget | null): Element | null =>
  target instanceof Element ? (target.closest('a, button') ?? target) : null;

/** Returns the text of a button or link. Returns null for switches and everything else. */
export const getControlText = (control: Element | null): string | null =>
  control?.matches('a, button') && !control.matches(TOGGLES)
    ? (control.getAttribute('aria-label') ?? control.textContent)
    : null;

/** Returns the attribute that shows if a button's menu, panel or section is open. Null for everything else. */
const getOpenState = (control: Element | null): string | null =>
  control?.matches('button:is([aria-haspopup], [aria-expanded])')
    ? (control.getAttribute('aria-expanded') ?? control.getAttribute('aria-pressed'))
    : null;

const CHANGED_UNDER_FINGER = 'its target appeared there between press and release';

type Press = {
  readonly control: Element | null;
  readonly words: string | null;
  readonly openState: string | null;
  readonly x: number;
  readonly y: number;
  /** Why the press is ignored. Undefined if it isn't. */
  readonly ignored: string | undefined;
};

/**
 * True if pressing the same position again would now do something else. If it wouldn't, a second press on a
 * neighbouring control is deliberate.
 */
function hasTargetChanged({ control, words, openState, x, y }: Press, next: Element | null): boolean {
  const there = next === control ? next : getControl(document.elementFromPoint(x, y));
  return there !== control || getControlText(there) !== words || getOpenState(there) !== openState;
}

/**
 * Makes one press do one thing, on the whole page. The second press of a double click does nothing if the first one has
 * opened a menu or put something else there: the next row, a question, or another text on the same button. A press is also
 * ignored if `unseen` returns true, because its target has only just appeared. `before` is the control that was last
 * pressed at the same position. Returns a function that stops it.
 */
export function ignoreStrayPresses(
  unseen: (event: MouseEvent, before?: Element | null) => boolean,
): () => void {
  let press: Press | undefined;
  let last: Press | undefined;
  let lastReleased = 0;
  /** Why the last click was ignored. The `dblclick` event after it is ignored, too. */
  let lastIgnored: string | undefined;

  const onPress = (event: PointerEvent) => {
    const { target, clientX: x, clientY: y, pointerType, timeStamp, button } = event;
    // The mouse's buttons for Back and Forward. A menu would close when they are pressed, and Back would then also leave
    // the screen behind the menu.
    if (button === 3 || button === 4) return event.stopPropagation();
    const control = getControl(target);
    const isNear = (one: Press) =>
      Math.hypot(x - one.x, y - one.y) <= (pointerType === 'mouse' ? NEAR.mouse : NEAR.finger);
    // A press elsewhere rules out a double click, even if no `click` event follows, as after a press
    // that opens a context menu.
    if (last && !isNear(last)) last = undefined;
    const isRepeated =
      last !== undefined && timeStamp - lastReleased < TOO_SOON_MS && hasTargetChanged(last, control);
    const ignored = unseen(event, last?.control)
      ? 'its target had only just appeared or moved there'
      : isRepeated
        ? 'it was the second press of a double click, and the first one had changed what is there'
        : undefined;
    // An ignored press must not take the focus from the message field after sending, or from the field of a new dialog.
    if (ignored || control?.matches('button:disabled')) event.preventDefault();
    press = { control, words: getControlText(control), openState: getOpenState(control), x, y, ignored };
  };
  /** True if something else has appeared under the finger during the press. Browsers click what is there on release. */
  const isElsewhere = (event: MouseEvent) =>
    press !== undefined &&
    getControl(event.target) !== press.control &&
    (unseen(event) || hasTargetChanged(press, null));
  // Sliders already react to `mousedown`.
  const onMouseDown = (event: MouseEvent) => {
    if (event.detail > 0 && isElsewhere(event)) ignoreEvent(event, CHANGED_UNDER_FINGER);
  };
  const onClick = (event: MouseEvent) => {
    // `detail` is 0 for clicks by keys and assistive technology.
    if (event.detail === 0 || !press) return;
    lastIgnored = press.ignored ?? (isElsewhere(event) ? CHANGED_UNDER_FINGER : undefined);
    if (lastIgnored) ignoreEvent(event, lastIgnored);
    else {
      last = press;
      // Not the event's own time: on a busy page, that is before anyone can see what the press does.
      lastReleased = performance.now();
    }
    press = undefined;
  };
  const onDoubleClick = (event: MouseEvent) => {
    if (lastIgnored) ignoreEvent(event, lastIgnored);
  };
  const onMenu = (event: MouseEvent) => {
    if (press?.ignored) ignoreEvent(event, press.ignored);
    // No click follows that would clear this, and the next menu may be opened by a key.
    press = undefined;
  };
  const end = new AbortController();
  const options = { capture: true, signal: end.signal };
  window.addEventListener('pointerdown', onPress, options);
  window.addEventListener('mousedown', onMouseDown, options);
  window.addEventListener('click', onClick, options);
  window.addEventListener('dblclick', onDoubleClick, options);
  window.addEventListener('contextmenu', onMenu, options);
  return () => end.abort();
}
