import { hasOwnKeyboard } from '../platform/hasOwnKeyboard.ts';

/**
 * Fields whose Enter key sends the text to other people. Give each of them this attribute, so that users can press any button
 * and continue writing. Phones also use it to label the Enter key.
 */
const MESSAGE_FIELD = '[enterkeyhint="send"]';

/** The buttons of a talk never get the focus by mouse, because the next key could open the microphone. */
const TALK_BUTTON = '[data-toggle="talk"]';

/** These can be dragged, or have keys of their own. So they get the focus, except in the middle of a message. */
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

/** Applies `keepsFocusOnPress` to the whole page. Returns a function that stops it. */
export function keepFocusOnMousePress(): () => void {
  const onMouseDown = (event: MouseEvent) => {
    if (keepsFocusOnPress(event.target)) event.preventDefault();
  };
  window.addEventListener('mousedown', onMouseDown, true);
  return () => window.removeEventListener('mousedown', onMouseDown, true);
}
