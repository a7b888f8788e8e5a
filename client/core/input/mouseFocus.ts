import { isBlank } from '#rules/text/cleanName.ts';
import { hasOwnKeyboard } from '../platform/hasOwnKeyboard.ts';
import { canWrite, isTextField } from '../settings/keybinds.ts';
import { logIgnored } from './ignoreEvent.ts';
import { TOGGLES } from './presses.ts';

/**
 * Fields whose Enter key sends the text to other people. Give each of them this attribute, so that users can click anything
 * and continue writing. Phones also use it to label the Enter key.
 */
const MESSAGE = '[enterkeyhint="send"]';

/** Everything that can be pressed. Text fields match, too, so they are checked first. */
const CONTROLS = 'a, button, input, summary, video, [role="button"], [role="separator"]';

/** To drag these, the browser must handle the press, which moves the focus. The focus is restored on release. */
const DRAGGED = 'a[href], img:not([draggable="false"]), [draggable="true"], [type="range"]';

/** Views with keyboard controls that only work while the view has the focus. */
const NEEDS_FOCUS = '[data-own-keys]';

/** Notices that appear by themselves. They disappear when they are answered, and the focus would be lost with them. */
const NOTICE = '[data-notice]';

/**
 * Controls that leave the focus in a text field: switches, and colours, because someone who has picked a colour may want to
 * correct the name next to it. Other choices may open another page, without the field.
 */
const CHOICES = `${TOGGLES}, .swatch[role="radio"]`;

/** The controls of a call or voice channel. */
const IN_TALK = '[role="toolbar"], [data-toggle="talk"]';

/** Returns the control of a clicked label. Links and buttons inside the label work on their own. */
const getLabelledControl = (pressed: Element): HTMLElement | null =>
  pressed.closest('a, button, input') ? null : (pressed.closest('label')?.control ?? null);

/** `by` has lost the focus to a press on `pressed`, and will get it back. */
let held: { readonly by: HTMLElement; readonly pressed: Element } | undefined;

/** Returns the focused element, or the one that will get the focus back after a press. */
const findWriter = (): Element | null =>
  held && document.activeElement?.contains(held.pressed) ? held.by : document.activeElement;

const isHalfWritten = (field: Element | null): field is HTMLTextAreaElement | HTMLInputElement =>
  (field instanceof HTMLTextAreaElement || field instanceof HTMLInputElement) &&
  field.matches(MESSAGE) &&
  !isBlank(field.value);

/**
 * True if the focus stays where it is when this element is pressed by mouse.
 *
 * Someone in the middle of a message can press anything and continue writing. Someone who writes elsewhere or walks through a 3D
 * room keeps the focus when they press a switch, because the next key would switch it back. The controls of a talk never take
 * the focus, because a key could open the microphone.
 */
export function keepsFocusOnPress(pressed: EventTarget | null): boolean {
  const control = pressed instanceof Element && (getLabelledControl(pressed) ?? pressed);
  if (!control || !hasOwnKeyboard()) return false;
  const writer = findWriter();
  const isWriting = isTextField(writer);
  // Don't take focus from someone who is writing, walking or moving furniture. If the focus is only on a button that was
  // pressed earlier, it can move.
  const isBusy = isWriting || !writer?.matches(`body, ${CONTROLS}`);
  const isInNotice = isBusy && control.closest(NOTICE) !== null;
  if (isInNotice || isHalfWritten(writer)) return !isTextField(control) && control.closest(CONTROLS) !== null;
  const toggle = control.closest(isWriting ? CHOICES : TOGGLES);
  const owner = toggle?.closest(NEEDS_FOCUS);
  if (!toggle || (owner && !owner.contains(writer))) return false;
  return isWriting || writer instanceof HTMLCanvasElement || toggle.closest(IN_TALK) !== null;
}

/**
 * True for a press on a scrollbar. Scrolling must not take the focus from a text field, but focusable scroll
 * containers would take it.
 */
const isOnScrollbar = ({ target, offsetX }: MouseEvent): boolean =>
  target instanceof HTMLElement &&
  target.clientWidth > 0 &&
  offsetX >= target.clientWidth &&
  !isTextField(target);

/** True if the user is in the middle of a message. Whatever they click or open to read must leave the focus there. */
export const isInMessage = (): boolean => hasOwnKeyboard() && isHalfWritten(findWriter());

/** True for a press on text or an empty area while the user is in the middle of a message. */
const isBeside = (pressed: EventTarget | null): boolean =>
  !isTextField(pressed) && !(pressed instanceof HTMLCanvasElement) && isInMessage();

function onMouseDown(event: MouseEvent): void {
  const { target, button, shiftKey } = event;
  const by = findWriter();
  const isControl = keepsFocusOnPress(target) || (isTextField(by) && isOnScrollbar(event));
  if (!isControl && !isBeside(target)) {
    held = undefined;
    return;
  }
  const needsPress =
    target instanceof Element &&
    (isControl
      ? button === 0 && target.closest(DRAGGED)
      : // With the Shift key, browsers would select the message itself, and the next key would replace it.
        !shiftKey || by !== document.activeElement);
  if (needsPress && by instanceof HTMLElement) held = { by, pressed: target };
  else {
    event.preventDefault();
    logIgnored('change of focus', 'the user is in the middle of something else');
  }
}

/** Returns the focus to the element that lost it to a press. Returns false if that element still has it. */
function restoreFocus(): boolean {
  const by = findWriter();
  const isAway = by !== document.activeElement;
  if (isAway && by instanceof HTMLElement) by.focus({ preventScroll: true });
  // Clears the selection, like any press elsewhere. Otherwise the next letter would replace the selected text.
  if (isAway && isHalfWritten(by)) by.setSelectionRange(by.selectionEnd, by.selectionEnd);
  held = undefined;
  return isAway;
}

/**
 * Don't restore the focus while text is selected, because that would clear the selection. Don't restore it after a press of
 * the middle button either, which may paste.
 */
const onRelease = ({ button }: MouseEvent) =>
  button === 0 && isBlank(`${getSelection() ?? ''}`) && restoreFocus();

/** Restores the focus when the user continues to write or pastes, for example after copying the selected text. */
function onKeyDown(event: KeyboardEvent): void {
  const isForText = event.key.length === 1 && (canWrite(event) || event.key === 'v');
  if (!held || !isForText || !restoreFocus()) return;
  event.stopImmediatePropagation();
  logIgnored('shortcut', 'the key continues the text in the field');
}

/** Browsers focus a control when its label is clicked. If the focus must not move, this clicks the control instead. */
function onClick(event: MouseEvent): void {
  const { target } = event;
  const control = target instanceof Element && getLabelledControl(target);
  if (!control || !keepsFocusOnPress(target)) return;
  event.preventDefault();
  control.click();
}

/** Applies `keepsFocusOnPress` to the whole page. Returns a function that stops it. */
export function keepFocusOnMousePress(): () => void {
  const end = new AbortController();
  const options = { capture: true, signal: end.signal };
  window.addEventListener('mousedown', onMouseDown, options);
  window.addEventListener('mouseup', onRelease, options);
  window.addEventListener('dragend', onRelease, options);
  window.addEventListener('keydown', onKeyDown, options);
  window.addEventListener('click', onClick, options);
  return () => end.abort();
}
