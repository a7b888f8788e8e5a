import { hasOwnKeyboard } from './platform/hasOwnKeyboard.ts';
import { TOGGLES } from './presses.ts';
import { takesText } from './settings/keybinds.ts';

/** What has keys of its own needs the focus for them, and nothing can be dragged without it. */
const NEEDS_FOCUS = '[data-own-keys], [draggable="true"]';

/** What a talk is steered with. */
const IN_TALK = '[role="toolbar"], [data-toggle="talk"]';

/** What the text beside it turns on or off, too. Links and buttons in that text are pressed for themselves. */
const labelledBy = (pressed: Element): HTMLElement | null =>
  pressed.closest('a, button, input') ? null : (pressed.closest('label')?.control ?? null);

/**
 * Whether the focus stays where it is when something is turned on or off there by mouse: the next key would turn it back.
 * Who writes, or walks through a 3D room, goes on with that, and a talk never takes the focus: a key would open its microphone.
 */
export function leavesFocus(pressed: EventTarget | null): boolean {
  const toggle = pressed instanceof Element && (labelledBy(pressed) ?? pressed).closest(TOGGLES);
  if (!toggle || toggle.closest(NEEDS_FOCUS) || !hasOwnKeyboard()) return false;
  const { activeElement } = document;
  const isBusy = takesText(activeElement) || activeElement instanceof HTMLCanvasElement;
  return isBusy || toggle.closest(IN_TALK) !== null;
}

function onMouseDown(event: MouseEvent): void {
  if (leavesFocus(event.target)) event.preventDefault();
}

/** Browsers give the focus to what is turned on or off by the text beside it. */
function onClick(event: MouseEvent): void {
  const { target } = event;
  const control = target instanceof Element && labelledBy(target);
  if (!control || !leavesFocus(target)) return;
  event.preventDefault();
  control.click();
}

/** Keeps the focus, all over the page, where `leavesFocus` says. Gives the function that ends it. */
export function guardMouseFocus(): () => void {
  const end = new AbortController();
  const options = { capture: true, signal: end.signal };
  window.addEventListener('mousedown', onMouseDown, options);
  window.addEventListener('click', onClick, options);
  return () => end.abort();
}
