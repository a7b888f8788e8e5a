import { wait } from './async.ts';

/** A press of a button or key is over by then, or it is held. */
const PRESSED_WITHIN_MS = 300;
/** Number of times to check before giving up: the browser may have missed the release. */
const MAX_CHECKS = 10;

/** Waits until the press that woke the page is over and has done what its button says. */
export async function untilReleased(): Promise<void> {
  // Nobody presses what is hidden, and its timers may come late.
  for (let times = 0; times < MAX_CHECKS && !document.hidden; times += 1) {
    await wait(PRESSED_WITHIN_MS);
    if (!document.querySelector(':active')) return;
  }
}

/** What a second press means that came too soon: it was made for what the first one met, and does nothing. */
export const TOO_SOON_MS = 500;

const resting = new Set<string>();

/**
 * For what the next press takes back, such as a vote, or makes again, such as an invite. A second press before the answer, or
 * right after it, does nothing; later it counts, as its label says by then. `what` names the change and what it is made to.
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

/** How far apart the two presses of a double click lie at most, in pixels. */
const NEAR = { mouse: 6, finger: 20 };

/** What turns between two states, such as a microphone, may be turned back at once, though its label has changed. */
export const TOGGLES = '[aria-pressed], [data-toggle], [role="switch"], [type="checkbox"]';

const controlAt = (target: EventTarget | null): Element | null =>
  target instanceof Element ? (target.closest('a, button') ?? target) : null;

/** What a button says; null for what turns between two states. */
export const wordsOf = (control: Element | null): string | null =>
  control?.matches('a, button') && !control.matches(TOGGLES)
    ? (control.getAttribute('aria-label') ?? control.textContent)
    : null;

type Press = {
  readonly control: Element | null;
  readonly words: string | null;
  readonly x: number;
  readonly y: number;
  readonly isStray: boolean;
};

/** Whether something else is to be pressed by now where that press was made. Otherwise a quick one beside it is meant. */
function isOver({ control, words, x, y }: Press, next: Element | null): boolean {
  const there = next === control ? next : controlAt(document.elementFromPoint(x, y));
  return there !== control || wordsOf(there) !== words;
}

/** Nothing else hears of it, and the browser does nothing either. */
export function swallow(event: Event): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}

/**
 * One press does one thing, all over the page. The second press of a double click does nothing where the first one has
 * brought something else: the next row, a question, or another word on the same button. Nor does a press count that is
 * `unseen`: what it meets has just come there by itself, or late, where one has pressed `before`. Gives the function that ends it.
 */
export function ignoreStrayPresses(
  unseen: (event: MouseEvent, before?: Element | null) => boolean,
): () => void {
  let press: Press | undefined;
  let last: Press | undefined;
  let lastReleased = 0;
  /** A second click that was swallowed makes no double click of what it has met either. */
  let wasStray = false;

  const onPress = (event: PointerEvent) => {
    const { target, clientX: x, clientY: y, pointerType, timeStamp, button } = event;
    // Back and Forward: a menu would close at the press already, and Back then leave what lies behind it, too.
    if (button === 3 || button === 4) return event.stopPropagation();
    const control = controlAt(target);
    const isNear = (one: Press) =>
      Math.hypot(x - one.x, y - one.y) <= (pointerType === 'mouse' ? NEAR.mouse : NEAR.finger);
    // Whoever has pressed elsewhere since, maybe without a click, such as for a menu, repeats nothing.
    if (last && !isNear(last)) last = undefined;
    const isStray =
      unseen(event, last?.control) ||
      (last !== undefined && timeStamp - lastReleased < TOO_SOON_MS && isOver(last, control));
    // Or the text that it has just sent, or was to send, would lose the focus to nothing, and so would a new dialog's field.
    if (isStray || control?.matches('button:disabled')) event.preventDefault();
    press = { control, words: wordsOf(control), x, y, isStray };
  };
  /** A finger clicks what is under it once it is lifted, though its press has only just opened that, or brought it back. */
  const isElsewhere = (event: MouseEvent) =>
    press !== undefined &&
    controlAt(event.target) !== press.control &&
    (unseen(event) || isOver(press, null));
  // A slider moves before the click.
  const onMouseDown = (event: MouseEvent) => {
    if (event.detail > 0 && isElsewhere(event)) swallow(event);
  };
  const onClick = (event: MouseEvent) => {
    // Keys and assistive technology click, too, and have no place.
    if (event.detail === 0 || !press) return;
    wasStray = press.isStray || isElsewhere(event);
    if (wasStray) swallow(event);
    else {
      last = press;
      // Later than the event's own time when the page is busy: nobody has seen yet what the press does.
      lastReleased = performance.now();
    }
    press = undefined;
  };
  const onDoubleClick = (event: MouseEvent) => {
    if (wasStray) swallow(event);
  };
  const onMenu = (event: MouseEvent) => {
    if (press?.isStray) swallow(event);
    // Without a click that would end it, and keys open menus, too.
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
