import { isBlank } from '#rules/text/cleanName.ts';
import { hasOwnKeyboard } from './platform/hasOwnKeyboard.ts';
import { TOGGLES } from './presses.ts';
import { takesText } from './settings/keybinds.ts';

/** Where the Enter key sends what one writes to somebody. Phones write it on that key, too. */
const MESSAGE = '[enterkeyhint="send"]';

/** What one presses, besides text fields. */
const CONTROLS = 'a, button, input, summary, video, [role="button"], [role="separator"]';

/** What can be dragged needs the browser's own answer to the press, which takes the focus: it comes back at the release. */
const DRAGGED = 'a[href], img:not([draggable="false"]), [draggable="true"], [type="range"]';

/** Where one reads what one answers. */
const READ = '[data-conversation], [role="log"]';

/** What has keys of its own needs the focus for them. */
const NEEDS_FOCUS = '[data-own-keys]';

/** What a talk is steered with. */
const IN_TALK = '[role="toolbar"], [data-toggle="talk"]';

/** What the text beside it turns on or off, too. Links and buttons in that text are pressed for themselves. */
const labelledBy = (pressed: Element): HTMLElement | null =>
  pressed.closest('a, button, input') ? null : (pressed.closest('label')?.control ?? null);

const isHalfWritten = (field: Element | null): boolean =>
  (field instanceof HTMLTextAreaElement || field instanceof HTMLInputElement) &&
  field.matches(MESSAGE) &&
  !isBlank(field.value);

/**
 * Whether the focus stays where it is when something is pressed there by mouse. Who is in the middle of a message goes on with
 * it, whatever they press meanwhile. What is turned on or off would be turned back by the next key: so who writes elsewhere, or
 * walks through a 3D room, goes on with that then, too, and a talk never takes the focus: a key would open its microphone.
 */
export function leavesFocus(pressed: EventTarget | null): boolean {
  const control = pressed instanceof Element && (labelledBy(pressed) ?? pressed);
  if (!control || !hasOwnKeyboard()) return false;
  const { activeElement } = document;
  if (isHalfWritten(activeElement)) return !takesText(control) && control.closest(CONTROLS) !== null;
  const toggle = control.closest(TOGGLES);
  if (!toggle || toggle.closest(NEEDS_FOCUS)) return false;
  const isBusy = takesText(activeElement) || activeElement instanceof HTMLCanvasElement;
  return isBusy || toggle.closest(IN_TALK) !== null;
}

/** One scrolls there, and comes back to the text. What takes the Tab key would have the focus by then. */
const isOnScrollbar = ({ target, offsetX }: MouseEvent): boolean =>
  target instanceof HTMLElement &&
  target.clientWidth > 0 &&
  offsetX >= target.clientWidth &&
  !takesText(target);

/** Whoever presses a text in the middle of a message writes on, unless they select some of it. */
const isReading = (pressed: EventTarget | null): boolean =>
  pressed instanceof Element &&
  pressed.closest(READ) !== null &&
  !takesText(pressed) &&
  hasOwnKeyboard() &&
  isHalfWritten(document.activeElement);

let held: { readonly by: HTMLElement; readonly pressed: Element; readonly isText: boolean } | undefined;

function onMouseDown(event: MouseEvent): void {
  const { target, button, shiftKey } = event;
  held = undefined;
  const { activeElement: by } = document;
  const isText = !leavesFocus(target) && !(takesText(by) && isOnScrollbar(event));
  if (isText && !isReading(target)) return;
  // With the Shift key, browsers would select the message itself, for the next key to write over.
  const isSelecting = isText && !shiftKey;
  const isDragged = button === 0 && target instanceof Element && (isSelecting || target.closest(DRAGGED));
  if (isDragged && by instanceof HTMLElement) held = { by, pressed: target, isText };
  else if (!isText || shiftKey) event.preventDefault();
}

/** Unless something else has taken it meanwhile. A text that is selected would be so no longer. */
function giveBack(): void {
  const isSelected = held?.isText && !isBlank(`${getSelection() ?? ''}`);
  if (!isSelected && document.activeElement?.contains(held?.pressed ?? null))
    held?.by.focus({ preventScroll: true });
  held = undefined;
}

/** Browsers give the focus to what is pressed by the text beside it. */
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
  window.addEventListener('mouseup', giveBack, options);
  window.addEventListener('dragend', giveBack, options);
  window.addEventListener('click', onClick, options);
  return () => end.abort();
}
