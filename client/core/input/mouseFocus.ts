import { hasOwnKeyboard } from '../platform/hasOwnKeyboard.ts';

/**
 * Fields whose Enter key sends the text to other people. Give each of them this attribute, so that users can press any button
 * and continue writing. Phones also use it to label the Enter key.
 */
const MESSAGE_FIELD = '[enterkeyhint="send"]';

/** The buttons of a talk never get the focus by mouse, because the next key could open the microphone. */
const TALK_BUTTON = '[data-talk-button]';

/** Elements that can be dragged or that handle keys. They get the focus, unless the user is in the middle of a message. */
const CONTENT = 'a, video, img:not([draggable="false"])';

const BUTTON = 'button:not([draggable="true"])';

/** True if the user is in the middle of a message. */
export function isWritingMessage(): boolean {
  const { activeElement: field } = document;
  return hasOwnKeyboard() && field?.matches(MESSAGE_FIELD) === true && 'value' in field && field.value !== '';
}

/** True if the focus stays where it is when this element is pressed by mouse. */
export function keepsFocusOnPress(pressed: EventTarget | null): boolean {
  if (!(pressed instanceof Element) || !hasOwnKeyboard()) return false;
  if (pressed.closest(TALK_BUTTON)) return true;
  if (pressed.closest(CONTENT)) return isWritingMessage();
  return pressed.closest(BUTTON) !== null && document.activeElement?.matches(MESSAGE_FIELD) === true;
}

/** Elements that get the focus when the user clicks text or an empty area. */
const BESIDE = 'body, article, [role="log"]';

/**
 * Applies `keepsFocusOnPress` to the whole page. After a click beside a half-written message, the next key continues it, unless
 * the user has selected something.
 */
export function keepFocusOnMousePress(): void {
  let writer: Element | null = null;
  const onMouseDown = (event: MouseEvent) => {
    writer = isWritingMessage() ? document.activeElement : null;
    if (keepsFocusOnPress(event.target)) event.preventDefault();
  };
  const onClick = () => {
    const hasLostFocus = document.activeElement?.matches(BESIDE) && getSelection()?.isCollapsed;
    if (hasLostFocus && writer instanceof HTMLElement) writer.focus({ preventScroll: true });
  };
  window.addEventListener('mousedown', onMouseDown, true);
  window.addEventListener('click', onClick);
}
