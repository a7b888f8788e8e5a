import { isBlank } from '#rules/text/cleanName.ts';
import { hasOwnKeyboard } from './platform/hasOwnKeyboard.ts';
import { TOGGLES } from './presses.ts';
import { canWrite, takesText } from './settings/keybinds.ts';

/** Where the Enter key sends what one writes to somebody. Phones write it on that key, too. */
const MESSAGE = '[enterkeyhint="send"]';

/** What one presses, besides text fields. */
const CONTROLS = 'a, button, input, summary, video, [role="button"], [role="separator"]';

/** What can be dragged needs the browser's own answer to the press, which takes the focus: it comes back at the release. */
const DRAGGED = 'a[href], img:not([draggable="false"]), [draggable="true"], [type="range"]';

/** What has keys of its own needs the focus for them. */
const NEEDS_FOCUS = '[data-own-keys]';

/** What has come over the page by itself, and goes once it is answered: the focus would go with it. */
const NOTICE = '[data-notice]';

/**
 * What is turned on or off, and colours: who names something and colours it may correct the name after that. Other choices may
 * lead to another page, where the field is not.
 */
const CHOICES = `${TOGGLES}, .swatch[role="radio"]`;

/** What a talk is steered with. */
const IN_TALK = '[role="toolbar"], [data-toggle="talk"]';

/** What the text beside it turns on or off, too. Links and buttons in that text are pressed for themselves. */
const labelledBy = (pressed: Element): HTMLElement | null =>
  pressed.closest('a, button, input') ? null : (pressed.closest('label')?.control ?? null);

/** What a press has taken the focus from, until it comes back. */
let held: { readonly by: HTMLElement; readonly pressed: Element } | undefined;

/** What the next letter goes to. */
const findWriter = (): Element | null =>
  held && document.activeElement?.contains(held.pressed) ? held.by : document.activeElement;

const isHalfWritten = (field: Element | null): field is HTMLTextAreaElement | HTMLInputElement =>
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
  const writer = findWriter();
  const isWriting = takesText(writer);
  // Who writes, walks or moves furniture goes on with that. A button that was pressed last is done with.
  const isBusy = isWriting || !writer?.matches(`body, ${CONTROLS}`);
  const isAnswered = isBusy && control.closest(NOTICE) !== null;
  if (isAnswered || isHalfWritten(writer)) return !takesText(control) && control.closest(CONTROLS) !== null;
  const toggle = control.closest(isWriting ? CHOICES : TOGGLES);
  const owner = toggle?.closest(NEEDS_FOCUS);
  if (!toggle || (owner && !owner.contains(writer))) return false;
  return isWriting || writer instanceof HTMLCanvasElement || toggle.closest(IN_TALK) !== null;
}

/** One scrolls there, and comes back to the text. What takes the Tab key would have the focus by then. */
const isOnScrollbar = ({ target, offsetX }: MouseEvent): boolean =>
  target instanceof HTMLElement &&
  target.clientWidth > 0 &&
  offsetX >= target.clientWidth &&
  !takesText(target);

/** Whoever is in the middle of a message writes on, whatever they press beside it by mouse, or open to read. */
export const isInMessage = (): boolean => hasOwnKeyboard() && isHalfWritten(findWriter());

/** A text or an empty place, unless somebody selects something there. */
const isBeside = (pressed: EventTarget | null): boolean =>
  !takesText(pressed) && !(pressed instanceof HTMLCanvasElement) && isInMessage();

function onMouseDown(event: MouseEvent): void {
  const { target, button, shiftKey } = event;
  const by = findWriter();
  const isControl = leavesFocus(target) || (takesText(by) && isOnScrollbar(event));
  if (!isControl && !isBeside(target)) {
    held = undefined;
    return;
  }
  const needsPress =
    target instanceof Element &&
    (isControl
      ? button === 0 && target.closest(DRAGGED)
      : // With the Shift key, browsers would select the message itself, for the next key to write over.
        !shiftKey || by !== document.activeElement);
  if (needsPress && by instanceof HTMLElement) held = { by, pressed: target };
  else event.preventDefault();
}

/** Gives whether it has come back: something else may have taken it meanwhile. */
function giveBack(): boolean {
  const by = findWriter();
  const isAway = by !== document.activeElement;
  if (isAway && by instanceof HTMLElement) by.focus({ preventScroll: true });
  // A press elsewhere ends what was selected there, or the next letter would write over it.
  if (isAway && isHalfWritten(by)) by.setSelectionRange(by.selectionEnd, by.selectionEnd);
  held = undefined;
  return isAway;
}

/** A text that is selected would be so no longer, and the middle button may paste. */
const onRelease = ({ button }: MouseEvent) =>
  button === 0 && isBlank(`${getSelection() ?? ''}`) && giveBack();

/** Once that is copied, one writes on, or adds it. */
function onKeyDown(event: KeyboardEvent): void {
  const isForText = event.key.length === 1 && (canWrite(event) || event.key === 'v');
  if (held && isForText && giveBack()) event.stopImmediatePropagation();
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
  window.addEventListener('mouseup', onRelease, options);
  window.addEventListener('dragend', onRelease, options);
  window.addEventListener('keydown', onKeyDown, options);
  window.addEventListener('click', onClick, options);
  return () => end.abort();
}
